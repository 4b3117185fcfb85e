#pragma once

#include "ui/field_dialogs/field_dialog.h"

namespace ui {

// Explains a purchase before the store asks for confirmation.
class DirectPurchaseDialog : public FieldDialog {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("DirectPurchaseDialog", true);

  static void Show(const std::string& title, const std::string& message, const std::string& price,
                   OnClick onClickBuy, OnClick onClickCancel);

  // -- Parts of the template
  engine::Wired<engine::Text> m_TitleText{"m_TitleText"}, m_MessageText{"m_MessageText"},
      m_CostValue{"m_CostValue"};
  void OnClickBuy() { Answer(onClickBuy_); }
  void OnClickCancel() { Answer(onClickCancel_); }

  DirectPurchaseDialog() : FieldDialog(kKind) {}

 private:
  void OnBackKey() override { OnClickCancel(); }

  OnClick onClickBuy_, onClickCancel_;
};

}  // namespace ui
