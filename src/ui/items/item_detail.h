#pragma once

#include "state/game/session/player_condition.h"
#include "ui/dialogs/dialog.h"
#include "ui/items/item_head.h"

namespace state {
class Game;
}

namespace ui {

// Shows one thing that the player has received: its picture, its use, how many the player has now, and what
// didn't fit. If it has a use on the map, it can be used here, and the window updates the number.
class ItemDetail : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "ItemDetail", .locksWhileMoving = true};

  using Reward = std::shared_ptr<const state::RewardWork>;
  static void Show(Reward reward, std::function<void()> onClose = nullptr);
  // Shows a thing that the player owns.
  static void ShowOwn(Reward reward);
  // Shows a new thing with a celebration, below the large picture of it that the screen shows.
  static void ShowNew(Reward reward, std::function<void()> onClose);

  // -- Parts of the template
  engine::Wired<engine::Image> m_Shade{"m_Shade"};  // covers the screen behind the window
  ItemHead m_Head;
  engine::Wired<engine::Object> m_ActionButton{"m_ActionButton"};
  // Cancel is shown beside the action button; without an action, the OK button is shown instead.
  engine::Wired<engine::Object> m_CancelButton{"m_CancelButton"}, m_OkButton{"m_OkButton"};
  engine::Wired<engine::Text> m_TextCount{"m_TextCount"}, m_TextError{"m_TextError"},
      m_TextHeld{"m_TextHeld"};
  void OnClickClose() { Decide(onClose_); }
  void OnClickUse();
  void OnClickBeside();  // called for a tap on the area around the window

  explicit ItemDetail(state::Game& game) : Dialog(kKind), game_(game) {}
  void OnUpdate() override;  // updates the number if the server answers late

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
  // The number that the window shows.
  std::optional<std::int64_t> held_;
  state::PlayerCondition::Answer condition_{};
  std::function<void()> onClose_;
};

void AddItemTemplates(state::Game& game);

}  // namespace ui
