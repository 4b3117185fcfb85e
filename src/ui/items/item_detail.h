#pragma once

#include "state/game/session/player_condition.h"
#include "ui/dialogs/dialog.h"
#include "ui/items/item_head.h"

namespace state {
class Game;
}

namespace ui {

// One thing that the player has got: its picture, what it does, how many they now have, and what didn't fit.
// What is of use on the map can be used here, and the window says how many that leaves.
class ItemDetail : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "ItemDetail", .locksWhileMoving = true};

  using Reward = std::shared_ptr<const state::RewardWork>;
  static void Show(Reward reward, std::function<void()> onClose = nullptr);
  // Shows a thing of which the player has so many.
  static void ShowOwn(Reward reward);
  // Celebrates it.
  static void ShowNew(Reward reward, std::function<void()> onClose);

  // -- Parts of the template
  ItemHead m_Head;
  engine::Wired<engine::Object> m_ActionButton{"m_ActionButton"};
  engine::Wired<engine::Object> m_BackButton{"m_BackButton"}, m_OkButton{"m_OkButton"};  // beside it; alone
  engine::Wired<engine::Text> m_TextCount{"m_TextCount"}, m_TextError{"m_TextError"},
      m_TextHeld{"m_TextHeld"};
  void OnClickClose() { Decide(onClose_); }
  void OnClickUse();
  void OnClickBeside();  // on what lies around the window

  explicit ItemDetail(state::Game& game) : Dialog(kKind), game_(game) {}
  void OnUpdate() override;  // an answer may come late

 private:
  static ItemDetail& Fill(Reward reward, std::function<void()> onClose);
  void ShowCount(std::int64_t count);
  void ShowHeld();
  state::PlayerCondition OnMap() const;
  state::PlayerCondition::Answer Condition() const;
  void OnBackKey() override { OnClickClose(); }

  state::Game& game_;
  Reward reward_;
  bool isOwn_ = false;
  // The number as it is shown.
  std::optional<std::int64_t> held_;
  state::PlayerCondition::Answer condition_{};
  std::function<void()> onClose_;
};

void AddItemTemplates(state::Game& game);

}  // namespace ui
