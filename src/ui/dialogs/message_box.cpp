#include "ui/dialogs/message_box.h"

#include <array>

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/objects/call.h"
#include "ui/text/localize.h"
#include "ui/theme/look.h"

namespace ui {

namespace {

using Size = AnyMessageBox::WindowType;

template <SoundSetting::Type kType>
void PlayLater(AnyMessageBox& box) {
  box.PlayDelaySound(kType);
}
constexpr auto kPlaysFanfare = PlayLater<SoundSetting::Type::Fanfare>;
constexpr auto kPlaysInfo = PlayLater<SoundSetting::Type::Info>;

void OverrideLocalizeText(engine::Object& button, const std::string& textId) {
  if (!textId.empty()) button.GetInChildren<Localize>(true)->SetId(textId);
}

}  // namespace

const AnyMessageBox::Parameter AnyMessageBox::kDefault{},
    AnyMessageBox::kFanfare{.onBeginOpen = kPlaysFanfare},
    AnyMessageBox::kPermission{.textIdYes = "SYSTEM_BUTTON_TO_PLATFORM_SETTING",
                               .textIdNo = "SYSTEM_BUTTON_CANCEL"},
    AnyMessageBox::kTutorialNext{
        .onBeginOpen = kPlaysInfo, .textIdClose = "SYSTEM_BUTTON_NEXT", .windowSize = Size::Large},
    AnyMessageBox::kTutorialEnd{.onBeginOpen = kPlaysInfo, .windowSize = Size::Large},
    AnyMessageBox::kWarning{.onBeginOpen = kPlaysInfo},
    AnyMessageBox::kPredecessorMigrateResult{
        .onBeginOpen = kPlaysInfo, .textIdClose = "SYSTEM_BUTTON_COMPLETE", .windowSize = Size::Large},
    AnyMessageBox::kRecoveryCodeResult{
        .onBeginOpen = kPlaysInfo, .textIdClose = "SYSTEM_BUTTON_COMPLETE", .windowSize = Size::XLarge},
    AnyMessageBox::kQaSetting{.onBeginOpen = kPlaysInfo, .windowSize = Size::Large},
    AnyMessageBox::kNoteCreateConfirm{.onBeginOpen = kPlaysInfo,
                                      .textIdYes = "SYSTEM_BUTTON_SAVE",
                                      .textIdNo = "SYSTEM_BUTTON_CANCEL",
                                      .windowSize = Size::XLarge,
                                      .yesSoundType = SoundSetting::Type::Decide2},
    AnyMessageBox::kNoteDeleteConfirm{.onBeginOpen = kPlaysInfo,
                                      .textIdYes = "SYSTEM_BUTTON_DELETE",
                                      .textIdNo = "SYSTEM_BUTTON_CANCEL",
                                      .windowSize = Size::XLarge,
                                      .yesSoundType = SoundSetting::Type::Decide2,
                                      .isFinal = true},
    AnyMessageBox::kGachaRetryConfirm{.onBeginOpen = kPlaysInfo,
                                      .textIdYes = "GACHA_ALL_RETRY_DECIDE",
                                      .textIdNo = "GACHA_ALL_RETRY_CANCEL",
                                      .windowSize = Size::XLarge,
                                      .yesSoundType = SoundSetting::Type::Decide2};

void AnyMessageBox::Setup(Content content) {
  content_ = std::move(content);
  const auto& [block, onBeginOpen, sound, textIdClose, textIdYes, textIdNo, angle, size, yesSound, isFinal,
               mayWait] = content_.parameter;
  if (angle != 0) {
    m_Tweener->object().SetLocalRotation(glm::angleAxis(glm::radians(angle), glm::vec3(0, 0, 1)));
  }
  m_Background->SetActive(block);
  ShowMessage(content_.message);
  ShowMarkedUp(*m_TextTitle, content_.title);
  m_TextTitle->object().SetActive(!content_.title.empty());
  OverrideLocalizeText(*m_CloseButton, textIdClose);
  OverrideLocalizeText(*m_YesButton, textIdYes);
  OverrideLocalizeText(*m_NoButton, textIdNo);
  m_CloseButton->SetActive(!content_.selectionMode);
  m_YesButton->SetActive(content_.selectionMode);
  m_NoButton->SetActive(content_.selectionMode);
  m_YesButton->Get<ButtonClickSound>()->m_Type = yesSound;
  if (isFinal) m_YesButton->Get<engine::Image>()->SetColour(theme::kDanger);
  framework::Call(onBeginOpen, *this);
  Open(sound);
}

void AnyMessageBox::TryAction(const OnClick& action, FinishType clickType) {
  if (!isDecided()) finishType_ = clickType;
  Decide(action);
}

void AnyMessageBox::OnClosed() { framework::Call(content_.onClosed, finishType_); }

}  // namespace ui
