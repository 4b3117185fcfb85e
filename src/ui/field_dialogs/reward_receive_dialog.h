#pragma once

#include "state/game/items/reward_work.h"
#include "ui/dialogs/dialog.h"

namespace ui {

// What the player has just received, or may receive, line by line; a tap on one tells more. What didn't fit
// lies in the present box.
class RewardReceiveDialog : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "RewardReceive", .locksWhileMoving = true};

  // Without a reward it closes at once.
  static void Show(const state::RewardWork::List& rewards, const std::string& title,
                   const std::string& message, std::function<void()> onClose);

  // Before it is received, without a celebration. A single thing is shown by itself.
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
