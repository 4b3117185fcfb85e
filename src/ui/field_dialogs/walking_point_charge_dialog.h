#pragma once

#include "ui/field_dialogs/field_dialog.h"
#include "ui/field_dialogs/walk_stone_bill.h"

namespace ui {

// Restores walking points for walk stones, or leads to the shop if there are too few.
class WalkingPointChargeDialog : public FieldDialog {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("QmpChargeWalkStoneDialog", true);

  struct Parameter {
    std::int32_t maxPoints = 0;
    std::int64_t currentWalkStone = 0, requiredWalkStone = 0;
    OnClick onClickWalkStone{};
    OnClick onClickPurchaseIfShortageWalkStone{};  // opens the shop, once the window has closed
    OnClick onClickClose{};
  };
  static void Show(Parameter parameter);

  // -- Parts of the template
  engine::Wired<engine::Text> m_InfoText{"m_InfoText"};
  engine::Wired<engine::Object> m_WalkStoneButton{"m_WalkStoneButton"}, m_PurchaseButton{"m_PurchaseButton"};
  engine::Wired<WalkStoneBill> m_Bill{"m_Bill"};
  void OnClickWalkStone() { Answer(offer_.onClickWalkStone); }
  void OnClickPurchaseIfShortageWalkStone();
  void OnClickClose() { Answer(offer_.onClickClose); }

  WalkingPointChargeDialog() : FieldDialog(kKind) {}

 private:
  void OnBackKey() override { OnClickClose(); }
  void OnClosed() override;

  Parameter offer_;
  bool purchase_ = false;
};

}  // namespace ui
