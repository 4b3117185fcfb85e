#pragma once

#include <string>

#include "engine/canvas/names.h"
#include "engine/scene/component.h"

namespace ui {

// The sounds of the interface by their kind.
struct SoundSetting {
  enum class Type {
    Decide,
    Decide2,
    Cancel,
    Open,
    Close,
    Fail,
    Gauge,
    IconDrag,
    IconDrop,
    IconSet,
    Money,
    PocketFull,
    ZoomIn,
    ZoomOut,
    Battle,
    Option,
    Popup,
    PocketOpen,
    PocketClose,
    Fanfare,
    Info,
    SubMenuOpen,
    SubMenuClose,
  };

  // Plays a sound from its start, even if it is already playing. Ignores a value that isn't in the enum.
  static void PlaySound(Type type);
  static void PlaySound(const std::string& id);
  static void PlaySound(const std::string& id, const glm::vec3& place);  // the sound is heard from this place
};

// Plays a sound when an animation or a control of the template calls OnPlaySound.
struct Sounder : engine::Component {
  explicit Sounder(SoundSetting::Type type = SoundSetting::Type::Decide) : m_Type(type) {}
  SoundSetting::Type m_Type;
  void OnPlaySound() { SoundSetting::PlaySound(m_Type); }
};

// Plays a sound at each click of a button.
class ButtonClickSound : public Sounder {
 public:
  using Sounder::Sounder;
  engine::Ref<engine::Button> m_Button;  // the button on its object if none is set

  void OnStart() override;
};

// Plays a sound when a toggle is switched on or off.
class ToggleValueChangedSound : public engine::Component {
 public:
  engine::Ref<engine::Toggle> m_Toggle;  // the toggle on its object if none is set
  bool m_PlayOn = true, m_PlayOff = true;
  SoundSetting::Type m_TypeOn = SoundSetting::Type::Decide, m_TypeOff = SoundSetting::Type::Decide;

  void OnStart() override;
};

}  // namespace ui
