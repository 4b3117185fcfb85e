#pragma once

#include "state/game/items/reward_work.h"
#include "ui/dialogs/dialog.h"

namespace ui {

// Lists things that the player has just received, or may receive; a tap on a line shows details. Things that
// didn't fit are in the present box.
class RewardReceiveDialog : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "RewardReceive", .locksWhileMoving = true};

  // Calls back immediately if there are no rewards.
  static void Show(const state::RewardWork::List& rewards, const std::string& title,
                   const std::string& message, std::function<void()> onClose);

  // Shows things before they are received, without a celebration. A single thing opens its own window.
  static void ShowDetail(const state::RewardWork::List& rewards, const std::string& title);

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextTitle{"m_TextTitle"}, m_TextMessage{"m_TextMessage"};
  engine::Wired<engine::Object> m_Content{"m_Content"};
  void OnClickClose() { Decide(onClose_); }

  RewardReceiveDialog() : Dialog(kKind) {}

 private:
  void OnBackKey() override { OnClickClose(); }

  std::function<void()> onClose_;
};

}  // namespace ui
