#pragma once

#include "state/game/items/skin_work.h"
#include "state/game/session/tutorial.h"
#include "ui/field_dialogs/field_dialog.h"
#include "ui/widgets/game_picture.h"

namespace ui {

// Base of the windows with a message and one or two buttons.
class FieldMessage : public FieldDialog {
 public:
  // -- Parts of the template
  engine::Wired<engine::Text> m_MessageText{"m_MessageText"};
  void OnClickYes() { Answer(onClickYes_); }
  void OnClickClose() { Answer(onClickClose_); }  // called by the button "No", or by the only button

 protected:
  using FieldDialog::FieldDialog;

  void Setup(const std::string& message, OnClick onClickClose, OnClick onClickYes = nullptr);

 private:
  void OnBackKey() override { OnClickClose(); }

  OnClick onClickClose_, onClickYes_;
};

// Shows any message, with one or two buttons.
class FieldMessageDialog : public FieldMessage {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("FieldMessageDialog");
  static void Show(const std::string& message, OnClick onClickClose);
  FieldMessageDialog() : FieldMessage(kKind) {}
};

// Explains a step of the tutorial for remote painting. If the step changes the mode of the map, the button
// looks like the one on the map that does the same.
class TutorialGuideMessageDialog : public FieldMessage {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("TutorialGuideMessageDialog");
  static void Show(state::TutorialGuideKind kind, OnClick onClickClose);
  engine::Wired<engine::Object> m_CloseButton{"m_CloseButton"}, m_RemoteMode{"m_RemoteMode"},
      m_NormalMode{"m_NormalMode"};
  TutorialGuideMessageDialog() : FieldMessage(kKind) {}
};

// Explains why the range paint (Wow) can't be used now, or why it was free.
class RangePaintCautionDialog : public FieldMessage {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("RangePaintCautionDialog");
  enum class Mode { NoVisit, UseGauge };
  static void Show(Mode mode, OnClick onClickClose);
  RangePaintCautionDialog() : FieldMessage(kKind) {}
};

// Asks before a block is painted from afar for more walking points than the limit in the settings.
class RemoteLimitCautionDialog : public FieldMessage {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("RemoteLimitCautionDialog");
  static void Show(std::int32_t price, OnClick onClickYes, OnClick onClickNo);
  RemoteLimitCautionDialog() : FieldMessage(kKind) {}
};

// Offers to put on a new costume immediately.
class NewCostumeDialog : public FieldMessage {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("NewCostumeDialog");
  static void Show(const state::SkinWork& costume, OnClick onClickWear, OnClick onClickClose);
  engine::Wired<GamePicture> m_Picture{"m_Picture"};
  NewCostumeDialog() : FieldMessage(kKind) {}
};

// Asks before the player turns another card of a block bonus for walk stones, or stops turning cards.
class SelectBlockBonusCautionDialog : public FieldMessage {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("SelectBlockBonusCautionDialog");
  enum class Mode { WalkStone, Finish };
  static void Show(Mode mode, std::int32_t needWalkStoneSum, OnClick onClickYes, OnClick onClickNo);
  engine::Wired<engine::Text> m_YesButtonText{"m_YesButtonText"}, m_NoButtonText{"m_NoButtonText"};
  SelectBlockBonusCautionDialog() : FieldMessage(kKind) {}
};

}  // namespace ui
