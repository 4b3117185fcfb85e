#pragma once

#include "ui/dialogs/dialog.h"
#include "ui/items/item_head.h"

namespace ui {

// Asks whether to use an item with a lasting effect: only one, or as many as can still have an effect.
class ItemWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "ItemWindow", .locksWhileMoving = true, .offers = true};

  using OnClick = std::function<void()>;
  static void ShowUseItem(const state::RewardWork& item, const std::string& message, OnClick onClickUse,
                          OnClick onClickNo = nullptr);
  static void ShowUseItemToLimit(const state::RewardWork& item, const std::string& message,
                                 OnClick onClickUseToLimit, OnClick onClickNo = nullptr);

  // -- Parts of the template
  ItemHead m_Head;
  engine::Wired<engine::Text> m_TextMessage{"m_TextMessage"}, m_TextValue{"m_TextValue"};
  engine::Wired<engine::Object> m_UseItemButton{"m_UseItemButton"},
      m_UseItemToLimitButton{"m_UseItemToLimitButton"};
  void OnClickUse() { Decide(onClickUse_); }
  void OnClickNo() { Decide(onClickNo_); }

  ItemWindow() : Dialog(kKind) {}

 private:
  static void Show(bool isToLimit, const state::RewardWork& item, const std::string& message, OnClick onUse,
                   OnClick onNo);
  void OnBackKey() override { OnClickNo(); }

  OnClick onClickUse_, onClickNo_;
};

void AddItemWindow();

}  // namespace ui
