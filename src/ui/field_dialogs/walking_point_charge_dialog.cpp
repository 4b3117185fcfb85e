#include "ui/field_dialogs/walking_point_charge_dialog.h"

#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "ui/text/text_tag.h"

namespace ui {

void WalkingPointChargeDialog::Show(Parameter parameter) {
  auto* window = Request<WalkingPointChargeDialog>();
  if (window == nullptr) return;
  const bool isShort = parameter.currentWalkStone < parameter.requiredWalkStone;
  const std::string price = framework::GroupDigits(parameter.requiredWalkStone);
  ShowMarkedUp(*window->m_InfoText, isShort
                                        ? TextTag::ReplaceValue(ClientText("QMPCHARGE_SHORT_GEM"), price)
                                        : TextTag::ReplaceValue(ClientText("QMPCHARGE_CHARGE_QMP"), price,
                                                                framework::GroupDigits(parameter.maxPoints)));
  window->m_Bill->Show(parameter.currentWalkStone, parameter.requiredWalkStone);
  window->m_WalkStoneButton->SetActive(!isShort);
  window->m_PurchaseButton->SetActive(isShort);
  window->offer_ = std::move(parameter);
  window->Open();
}

void WalkingPointChargeDialog::OnClickPurchaseIfShortageWalkStone() {
  purchase_ = !isDecided();
  OnClickClose();
}

void WalkingPointChargeDialog::OnClosed() {
  if (purchase_) framework::Call(offer_.onClickPurchaseIfShortageWalkStone);
}

}  // namespace ui
