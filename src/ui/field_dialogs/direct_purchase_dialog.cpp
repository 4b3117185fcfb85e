#include "ui/field_dialogs/direct_purchase_dialog.h"

#include "engine/canvas/text.h"

namespace ui {

void DirectPurchaseDialog::Show(const std::string& title, const std::string& message,
                                const std::string& price, OnClick onClickBuy, OnClick onClickCancel) {
  auto* window = Request<DirectPurchaseDialog>();
  if (window == nullptr) return;
  ShowMarkedUp(*window->m_TitleText, title);
  ShowMarkedUp(*window->m_MessageText, message);
  window->m_CostValue->SetText(price);
  window->m_OnClickBuy = std::move(onClickBuy);
  window->m_OnClickCancel = std::move(onClickCancel);
  window->Open();
}

}  // namespace ui
