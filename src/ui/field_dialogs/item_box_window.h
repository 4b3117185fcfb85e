#pragma once

#include "state/game/session/bag.h"
#include "ui/dialogs/dialog.h"

namespace state {
class Game;
class GameWork;
}  // namespace state

namespace ui {

// Lists everything that the player owns; a tap on a line shows details and uses the thing. The box can also
// be expanded here.
class ItemBoxWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "ItemBox", .locksWhileMoving = true};

  static void Show(std::function<void()> onClose = nullptr);
  static bool isOpen() { return FindOpen<ItemBoxWindow>() != nullptr; }

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextPlaces{"m_TextPlaces"};
  engine::Wired<engine::Object> m_Content{"m_Content"}, m_Empty{"m_Empty"};
  void OnClickClose() { Decide(onClose_); }
  void OnClickExpand();

  explicit ItemBoxWindow(state::Game& game) : Dialog(kKind), game_(game) {}
  void OnUpdate() override;  // removes used things from the list

 private:
  void ShowItems();
  void OnBackKey() override { OnClickClose(); }

  state::Game& game_;
  std::function<void()> onClose_;
  state::Bag::Items shown_;
  std::int32_t places_ = 0;
};

// Returns the number of things in the list.
std::int64_t CountThings(const state::Game& game);

}  // namespace ui
