#include "ui/field_dialogs/field_messages.h"

#include "engine/canvas/text.h"
#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "ui/text/text_tag.h"

namespace ui {

void FieldMessage::Setup(const std::string& message, OnClick onClickClose, OnClick onClickYes) {
  onClickClose_ = std::move(onClickClose);
  onClickYes_ = std::move(onClickYes);
  ShowMarkedUp(*m_MessageText, message);
  Open();
}

void FieldMessageDialog::Show(const std::string& message, OnClick onClickClose) {
  if (auto* window = Request<FieldMessageDialog>()) window->Setup(message, std::move(onClickClose));
}

void TutorialGuideMessageDialog::Show(state::TutorialGuideKind kind, OnClick onClickClose) {
  using enum state::TutorialGuideKind;
  auto* window = Request<TutorialGuideMessageDialog>();
  if (window == nullptr) return;
  window->m_RemoteMode->SetActive(kind == RemoteMode);
  window->m_NormalMode->SetActive(kind == NormalMode);
  window->m_CloseButton->SetActive(kind != RemoteMode && kind != NormalMode);
  window->Setup(ClientText(kind == RemoteMode          ? "TUTORIAL_REMOTE_MODE_MESSAGE"
                           : kind == RemoteModeSuccess ? "TUTORIAL_REMOTE_MODE_MESSAGE_SUCCESS"
                           : kind == RemotePainted     ? "TUTORIAL_REMOTE_PAINTED_MESSAGE"
                                                       : "TUTORIAL_NORMAL_MODE_MESSAGE"),
                std::move(onClickClose));
}

void RangePaintCautionDialog::Show(Mode mode, OnClick onClickClose) {
  auto* window = Request<RangePaintCautionDialog>();
  if (window == nullptr) return;
  window->Setup(ClientText(mode == Mode::UseGauge ? "WOW_USE_GAUGE" : "WOW_NO_VISIT"),
                std::move(onClickClose));
}

void RemoteLimitCautionDialog::Show(std::int32_t price, OnClick onClickYes, OnClick onClickNo) {
  auto* window = Request<RemoteLimitCautionDialog>();
  if (window == nullptr) return;
  window->Setup(
      TextTag::ReplaceValue(ClientText("REMOTE_MODE_LIMIT_OVER_QMP"), framework::GroupDigits(price)),
      std::move(onClickNo), std::move(onClickYes));
}

void NewCostumeDialog::Show(const state::SkinWork& costume, OnClick onClickWear, OnClick onClickClose) {
  auto* window = Request<NewCostumeDialog>();
  if (window == nullptr) return;
  window->m_Picture->Show(GamePicture::Kind::Skin, costume.skinTextureName);
  window->Setup(TextTag::ReplaceValue(ClientText("NEW_COSTUME"), costume.name), std::move(onClickClose),
                std::move(onClickWear));
}

void SelectBlockBonusCautionDialog::Show(Mode mode, std::int32_t needWalkStoneSum, OnClick onClickYes,
                                         OnClick onClickNo) {
  auto* window = Request<SelectBlockBonusCautionDialog>();
  if (window == nullptr) return;
  const std::string id = mode == Mode::Finish ? "OPEN_BONUS_FINISH" : "OPEN_BONUS_USE_GEM";
  ShowMarkedUp(*window->m_YesButtonText, ClientText(id + "_YES"));
  ShowMarkedUp(*window->m_NoButtonText, ClientText(id + "_NO"));
  window->Setup(TextTag::ReplaceValue(ClientText(id), framework::GroupDigits(needWalkStoneSum)),
                std::move(onClickNo), std::move(onClickYes));
}

}  // namespace ui
