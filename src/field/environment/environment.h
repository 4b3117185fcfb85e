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

// The time of day on the map. From 7 to 19 o'clock it is day; then night, if the player's settings allow.
// Light, sky, blocks and the air around the player follow within seconds, and so they do when the player
// begins to paint from afar. Add it to the object of the sun.
class Environment : public engine::Component {
 public:
  static inline std::function<int()> localHour = HourOfDevice;

  Environment(const Map& map, const save::Settings& settings) : map_(map), settings_(settings) {}

  static bool IsNightNow(const save::Settings& settings);  // by the clock

  EnvironmentType type() const { return type_; }
  bool isNight() const { return type_ == EnvironmentType::Nighttime; }
  float lamps() const { return shown_.lamps; }  // how bright they are, 0 to 1
  engine::Event<EnvironmentType> onTypeChanged;
  // The music of the field at this time of day. Music that a costume brings stays.
  std::string GetFieldBgmSoundId(const std::string& soundId) const;

  // Petals and fireflies; close-ups do without them.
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
  float change_ = 1;  // how far it has come
  engine::Ref<engine::Light> sun_;
  EffectManager::Player effect_;
  EnvironmentType effectType_ = EnvironmentType::None;
  bool effectVisible_ = true;
};

}  // namespace field
