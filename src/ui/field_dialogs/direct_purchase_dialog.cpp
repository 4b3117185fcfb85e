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
  window->onClickBuy_ = std::move(onClickBuy);
  window->onClickCancel_ = std::move(onClickCancel);
  window->Open();
}

}  // namespace ui
