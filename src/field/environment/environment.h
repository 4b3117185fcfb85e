#pragma once

#include <functional>
#include <string>

#include "engine/render/light.h"
#include "field/effects/effect_manager.h"
#include "field/environment/environment_look.h"

namespace save {
class Settings;
}

namespace field {

struct Map;

int HourOfDevice();  // local, 0 to 23

enum class EnvironmentType { None, Daytime, Nighttime };

// Controls the time of day on the map. It is day from 7 to 19 o'clock, and night otherwise, if the player's
// settings allow it. Light, sky, blocks and the air around the player change within seconds. When the player
// starts to paint from afar, the colours change immediately. A component of the sun's object.
class Environment : public engine::Component {
 public:
  static inline std::function<int()> localHour = HourOfDevice;

  Environment(const Map& map, const save::Settings& settings) : map_(map), settings_(settings) {}

  static bool IsNightNow(const save::Settings& settings);  // decided by the clock and the player's settings

  EnvironmentType type() const { return type_; }
  bool isNight() const { return type_ == EnvironmentType::Nighttime; }
  float lamps() const { return shown_.lamps; }  // brightness, 0 to 1
  engine::Event<EnvironmentType> onTypeChanged;
  // Returns the music for this time of day, if `soundId` is the music of the map. Other music, such as that
  // of a costume, is returned unchanged.
  std::string GetFieldBgmSoundId(const std::string& soundId) const;

  // Shows or hides petals and fireflies. Close-ups hide them.
  void SetEffectVisible(bool value) { effectVisible_ = value; }

  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  void Setup(EnvironmentType type, bool remoteMode);
  void Apply(const EnvironmentLook& look);
  void UpdateEffect();

  const Map& map_;
  const save::Settings& settings_;
  EnvironmentType type_ = EnvironmentType::None;
  bool remoteMode_ = false;
  EnvironmentLook from_, shown_, to_;
  float change_ = 1;  // progress of the change between two looks, 0 to 1
  engine::Ref<engine::Light> sun_;
  EffectManager::Player effect_;
  EnvironmentType effectType_ = EnvironmentType::None;
  bool effectVisible_ = true;
};

}  // namespace field
