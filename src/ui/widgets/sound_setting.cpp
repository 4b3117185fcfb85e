#include "ui/widgets/sound_setting.h"

#include <array>

#include "engine/canvas/selectable.h"
#include "engine/canvas/toggle.h"
#include "framework/objects/call.h"
#include "ui/widgets/hooks.h"

namespace ui {

namespace {

// The ids of the sounds, by SoundSetting::Type.
constexpr std::array kSounds{
    "SE_DECIDE",
    "SE_DECIDE_2",
    "SE_CANCEL",
    "SE_MENU_OPEN",
    "SE_MENU_CLOSE",
    "SE_FAIL",
    "SE_GAUGE",
    "SE_ICON_DRAG",
    "SE_ICON_DROP",
    "SE_ICON_SET",
    "SE_MONEY",
    "SE_POCKET_FULL",
    "SE_ZOOM_IN",
    "SE_ZOOM_OUT",
    "SE_BATTLE_ENCOUNT",
    "SE_SYSTEM_OPTION",
    "SE_POPUP_MESSAGE",
    "SE_BATTLE_POCKET_OPEN",
    "SE_BATTLE_POCKET_CLOSE",
    "SE_SUB_FANFARE",
    "SE_INFO_LOG",
    "SE_SUB_MENU_OPEN",
    "SE_SUB_MENU_CLOSE",
};
static_assert(kSounds.size() == static_cast<std::size_t>(SoundSetting::Type::SubMenuClose) + 1);

}  // namespace

void SoundSetting::PlaySound(Type type) {
  const auto index = static_cast<std::size_t>(type);
  if (index < kSounds.size()) PlaySound(kSounds[index]);
}
void SoundSetting::PlaySound(const std::string& id) { framework::Call(hooks.playSound, id); }
void SoundSetting::PlaySound(const std::string& id, const glm::vec3& place) {
  framework::Call(hooks.playSoundAt, id, place);
}

void ButtonClickSound::OnStart() {
  if (!m_Button) m_Button = object().Get<engine::Button>();
  if (m_Button) m_Button->onClick.Add(*this, [this] { OnPlaySound(); });
}

void ToggleValueChangedSound::OnStart() {
  if (!m_Toggle) m_Toggle = object().Get<engine::Toggle>();
  if (!m_Toggle) return;
  m_Toggle->onValueChanged.Add(*this, [this](bool on) {
    if (on ? m_PlayOn : m_PlayOff) SoundSetting::PlaySound(on ? m_TypeOn : m_TypeOff);
  });
}

}  // namespace ui
