#pragma once

#include "state/game/items/skin_work.h"
#include "ui/field_dialogs/field_dialog.h"
#include "ui/widgets/game_picture.h"

namespace ui {

// Base of those that show a message and take one answer or the other.
class FieldMessage : public FieldDialog {
 public:
  // -- Parts of the template
  engine::Wired<engine::Text> m_MessageText{"m_MessageText"};
  void OnClickYes() { Answer(onClickYes_); }
  void OnClickClose() { Answer(onClickClose_); }  // the only button, or No

 protected:
  using FieldDialog::FieldDialog;

  void Setup(const std::string& message, OnClick onClickClose, OnClick onClickYes = nullptr);

 private:
  void OnBackKey() override { OnClickClose(); }

  OnClick onClickClose_, onClickYes_;
};

// Whatever there is to say.
class FieldMessageDialog : public FieldMessage {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("FieldMessageDialog");
  static void Show(const std::string& message, OnClick onClickClose);
  FieldMessageDialog() : FieldMessage(kKind) {}
};

// Why everything around can't be painted now, or why that was free.
class RangePaintCautionDialog : public FieldMessage {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("RangePaintCautionDialog");
  enum class Mode { NoVisit, UseGauge };
  static void Show(Mode mode, OnClick onClickClose);
  RangePaintCautionDialog() : FieldMessage(kKind) {}
};

// Before a paint from afar that costs as many walking points as the player wants to be asked about.
class RemoteLimitCautionDialog : public FieldMessage {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("RemoteLimitCautionDialog");
  static void Show(std::int32_t price, OnClick onClickYes, OnClick onClickNo);
  RemoteLimitCautionDialog() : FieldMessage(kKind) {}
};

// A costume that the player has just got, to be put on at once.
class NewCostumeDialog : public FieldMessage {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("NewCostumeDialog");
  static void Show(const state::SkinWork& costume, OnClick onClickWear, OnClick onClickClose);
  engine::Wired<GamePicture> m_Picture{"m_Picture"};
  NewCostumeDialog() : FieldMessage(kKind) {}
};

// Before another card of a block bonus is turned, and before the player stops.
class SelectBlockBonusCautionDialog : public FieldMessage {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("SelectBlockBonusCautionDialog");
  enum class Mode { WalkStone, Finish };
  static void Show(Mode mode, std::int32_t needWalkStoneSum, OnClick onClickYes, OnClick onClickNo);
  engine::Wired<engine::Text> m_YesButtonText{"m_YesButtonText"}, m_NoButtonText{"m_NoButtonText"};
  SelectBlockBonusCautionDialog() : FieldMessage(kKind) {}
};

}  // namespace ui
