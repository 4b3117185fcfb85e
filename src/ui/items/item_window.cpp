#include "ui/items/item_window.h"

#include <fmt/format.h>

#include "framework/text/numbers.h"
#include "state/game/items/item_work.h"
#include "ui/dialogs/dialog_template.h"

namespace ui {

void ItemWindow::ShowUseItem(const state::RewardWork& item, const std::string& message, OnClick onClickUse,
                             OnClick onClickNo) {
  Show(false, item, message, std::move(onClickUse), std::move(onClickNo));
}

void ItemWindow::ShowUseItemToLimit(const state::RewardWork& item, const std::string& message,
                                    OnClick onClickUseToLimit, OnClick onClickNo) {
  Show(true, item, message, std::move(onClickUseToLimit), std::move(onClickNo));
}

void ItemWindow::Show(bool isToLimit, const state::RewardWork& item, const std::string& message,
                      OnClick onUse, OnClick onNo) {
  auto& window = Make<ItemWindow>();
  window.onClickUse_ = std::move(onUse);
  window.onClickNo_ = std::move(onNo);
  window.m_Head.Show(item);
  ShowMarkedUp(*window.m_TextMessage, message);
  window.m_TextValue->SetText(framework::GroupDigits(item.itemWork()->bagCount) + "/" +
                              framework::GroupDigits(item.itemWork()->limitCount));
  window.m_UseItemButton->SetActive(!isToLimit);
  window.m_UseItemToLimitButton->SetActive(isToLimit);
  window.Open();
}

void AddItemWindow() {
  using enum theme::ButtonStyle;
  AddDialog<ItemWindow>({}, [](ItemWindow& w, DialogFrame& f) {
    w.m_Head = AddItemHead(f, 120);
    w.m_TextValue = AddCountBeside(*w.m_Head.icon);
    w.m_TextMessage = f.AddText();
    f.AddButton("SYSTEM_BUTTON_CANCEL", Secondary, [&w] { w.OnClickNo(); });
    const auto use = [&](const char* textId) {
      return engine::Ref(f.AddButton(textId, Primary, [&w] { w.OnClickUse(); }).button.object());
    };
    w.m_UseItemButton = use("WALK_STONE_USE");
    w.m_UseItemToLimitButton = use("ITEM_USE_TO_LIMIT");
  });
}

}  // namespace ui
