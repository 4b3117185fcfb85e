#include "ui/dialogs/message_box.h"

#include <array>

#include "engine/canvas/text.h"
#include "framework/objects/call.h"
#include "ui/text/localize.h"

namespace ui {

namespace {

using Size = AnyMessageBox::WindowType;

template <SoundSetting::Type kType>
void PlayLater(AnyMessageBox& box) {
  box.PlayDelaySound(kType);
}
constexpr auto kFanfare = PlayLater<SoundSetting::Type::Fanfare>;
constexpr auto kInfo = PlayLater<SoundSetting::Type::Info>;

void OverrideLocalizeText(engine::Object& button, const std::string& textId) {
  if (!textId.empty()) button.GetInChildren<Localize>(true)->SetId(textId);
}

}  // namespace

const AnyMessageBox::Parameter AnyMessageBox::DEFAULT_PARAMETER{},
    AnyMessageBox::FANFARE_PARAMETER{.onBeginOpen = kFanfare},
    AnyMessageBox::PERMISSION_PARAMETER{.textIdYes = "SYSTEM_BUTTON_TO_PLATFORM_SETTING",
                                        .textIdNo = "SYSTEM_BUTTON_CANCEL"},
    AnyMessageBox::TUTORIAL_NEXT_PARAMETER{
        .onBeginOpen = kInfo, .textIdClose = "SYSTEM_BUTTON_NEXT", .windowSize = Size::Large},
    AnyMessageBox::TUTORIAL_END_PARAMETER{.onBeginOpen = kInfo, .windowSize = Size::Large},
    AnyMessageBox::WARNING_PARAMETER{.onBeginOpen = kInfo},
    AnyMessageBox::PREDECESSOR_MIGRATE_RESULT_PARAMETER{
        .onBeginOpen = kInfo, .textIdClose = "SYSTEM_BUTTON_COMPLETE", .windowSize = Size::Large},
    AnyMessageBox::RECOVERY_CODE_RESULT_PARAMETER{
        .onBeginOpen = kInfo, .textIdClose = "SYSTEM_BUTTON_COMPLETE", .windowSize = Size::XLarge},
    AnyMessageBox::QA_SETTING_PARAMETER{.onBeginOpen = kInfo, .windowSize = Size::Large},
    AnyMessageBox::NOTE_CREATE_CONFIRM_PARAMETER{.onBeginOpen = kInfo,
                                                 .textIdYes = "SYSTEM_BUTTON_SAVE",
                                                 .textIdNo = "SYSTEM_BUTTON_CANCEL",
                                                 .windowSize = Size::XLarge},
    AnyMessageBox::NOTE_DELETE_CONFIRM_PARAMETER{.onBeginOpen = kInfo,
                                                 .textIdYes = "SYSTEM_BUTTON_DELETE",
                                                 .textIdNo = "SYSTEM_BUTTON_CANCEL",
                                                 .windowSize = Size::XLarge},
    AnyMessageBox::GACHA_RETRY_CONFIRM_PARAMETER{.onBeginOpen = kInfo,
                                                 .textIdYes = "GACHA_ALL_RETRY_DECIDE",
                                                 .textIdNo = "GACHA_ALL_RETRY_CANCEL",
                                                 .windowSize = Size::XLarge};

void AnyMessageBox::Setup(Content content) {
  content_ = std::move(content);
  const auto& [block, onBeginOpen, sound, textIdClose, textIdYes, textIdNo, angle, size] = content_.parameter;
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
  framework::Call(onBeginOpen, *this);
  SoundSetting::PlaySound(sound);
  Open();
}

void AnyMessageBox::TryAction(const OnClick& action, FinishType clickType) {
  if (!isDecided()) finishType_ = clickType;
  Decide(action);
}

void AnyMessageBox::OnClosed() { framework::Call(content_.onClosed, finishType_); }

}  // namespace ui
