#pragma once

#include "engine/canvas/names.h"
#include "ui/dialogs/dialog.h"
#include "ui/items/item_head.h"

namespace state {
class Game;
}

namespace ui {

// Asks how many of an item to use. Four buttons change the number between one and all that the player has. If
// none can be used, it only says so.
class ItemCountChangeWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{
      .name = "ItemCountChangeWindow", .locksWhileMoving = true, .offers = true};

  using OnCount = std::function<void(std::int32_t count)>;
  static void Show(std::int32_t itemId, OnCount onClickYes, std::function<void()> onClickNo = nullptr);
  static void ShowWarning(std::int32_t itemId, std::function<void()> onClickClose = nullptr);

  // -- Parts of the template
  ItemHead m_Head;
  engine::Wired<engine::Text> m_TextValue{"m_TextValue"}, m_TextMax{"m_TextMax"},
      m_SeveralText{"m_SeveralText"}, m_WarningMessage{"m_WarningMessage"};
  engine::Wired<engine::Button> m_ButtonMin{"m_ButtonMin"}, m_ButtonMinus{"m_ButtonMinus"},
      m_ButtonPlus{"m_ButtonPlus"}, m_ButtonMax{"m_ButtonMax"};
  engine::Wired<engine::Object> m_Steppers{"m_Steppers"}, m_CloseButton{"m_CloseButton"},
      m_NoButton{"m_NoButton"}, m_YesButton{"m_YesButton"};
  void OnClickMin() { SetValue(minValue_); }
  void OnClickMinus() { SetValue(value_ - 1); }
  void OnClickPlus() { SetValue(value_ + 1); }
  void OnClickMax() { SetValue(maxValue_); }
  void OnClickYes();
  void OnClickClose() { Decide(onClickClose_); }  // the button "No" calls this, too

  explicit ItemCountChangeWindow(state::Game& game) : Dialog(kKind), game_(game) {}
  void OnUpdate() override;  // lowers the number if the player has fewer items by now

 private:
  static void Show(bool isSelection, std::int32_t itemId, OnCount onYes, std::function<void()> onClose);
  std::int32_t HeldCount() const;
  void SetValue(std::int32_t value);
  void UpdateView();
  void OnBackKey() override { OnClickClose(); }

  state::Game& game_;
  std::int32_t itemId_ = 0;
  std::int32_t value_ = 0, minValue_ = 0, maxValue_ = 0;
  OnCount onClickYes_;
  std::function<void()> onClickClose_;
};

void AddItemCountChangeWindow(state::Game& game);

}  // namespace ui
