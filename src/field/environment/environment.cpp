#include "field/environment/environment.h"

#include <algorithm>
#include <ctime>
#include <glm/common.hpp>

#include "field/camera/camera_controller.h"
#include "field/city/city_block_selection.h"
#include "field/loading/map_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/world/map.h"
#include "save/settings.h"

namespace field {

namespace {

constexpr int kMorning = 7, kEvening = 19;
constexpr float kChangeTime = 2.5f;  // seconds
constexpr const char* kDayMusic = "BGM_FIELD_01";
constexpr const char* kNightMusic = "BGM_NIGHT";

}  // namespace

int HourOfDevice() {
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  return local.tm_hour;
}

bool Environment::IsNightNow(const save::Settings& settings) {
  const int hour = localHour();
  return settings.nightMode && (hour < kMorning || hour >= kEvening);
}

void Environment::OnCreate() {
  m_Sun = object().GetOrAdd<engine::Light>();
  m_Sun->intensity = 1;
}

std::string Environment::GetFieldBgmSoundId(const std::string& soundId) const {
  if (m_Type == EnvironmentType::Nighttime && soundId == kDayMusic) return kNightMusic;
  if (m_Type == EnvironmentType::Daytime && soundId == kNightMusic) return kDayMusic;
  return soundId;
}

void Environment::OnLateUpdate() {
  Setup(IsNightNow(m_Settings) ? EnvironmentType::Nighttime : EnvironmentType::Daytime,
        m_Map.city && m_Map.city->selection().remoteMode());
  if (m_Change < 1) {
    m_Change = std::min(1.f, m_Change + engine::Engine::Current().clock().delta / kChangeTime);
    Apply(Mix(m_From, m_To, m_Change));
  }
  UpdateEffect();
  if (m_Map.drawnMap && m_Map.tiles) {
    constexpr float kFromAfar = 15;  // map level, from which on regions lie over it
    const float farness = std::clamp(kFromAfar + 1 - m_Map.tiles->displayMapLevel(), 0.f, 1.f);
    m_Map.drawnMap->SetEnvironmentColor(glm::mix(m_Shown.map, m_Shown.sea, farness), m_Shown.shores * farness,
                                        m_Shown.lamps * (1 - farness));
  }
  if (auto* main = m_Map.mainCamera.get()) {
    constexpr float kLow = .5f;
    engine::Camera& camera = main->cacheCamera();
    camera.resolution = m_Settings.isLowResolution ? kLow : 1;
    using enum ZoomLevelObserver::VisualLevel;
    const bool isFromAfar =
        m_Map.levels->visualLevel() >= Municipalities && !main->IsMode(MainCamera::PlayerCreation);
    // Until its map has come, the place looked at is land rather than the open sea.
    const bool isSea =
        isFromAfar && m_Map.drawnMap && m_Map.rig && m_Map.drawnMap->IsThere(m_Map.rig->root().position());
    camera.background = m_Shown.Behind(isSea);
    if (m_Map.drawnMap) m_Map.drawnMap->SetWaterBehind(isSea);
  }
}

void Environment::Setup(EnvironmentType type, bool remoteMode) {
  if (type == m_Type && remoteMode == m_RemoteMode) return;
  const EnvironmentType before = std::exchange(m_Type, type);
  m_RemoteMode = remoteMode;
  m_From = m_Shown;
  m_To = LookOf(isNight(), remoteMode);
  m_Change = before == EnvironmentType::None ? 1 : 0;
  if (before == EnvironmentType::None) Apply(m_To);
  if (type != before) onTypeChanged.Raise(type);
}

void Environment::Apply(const EnvironmentLook& look) {
  m_Shown = look;
  if (m_Map.city) m_Map.city->SetEnvironmentColor(look.blocks);
  engine::Ambience::Current().light = look.ambient;
  engine::Ambience::Current().fogColour = look.fog;
  m_Sun->colour = look.sun;
}

// Only near the ground.
void Environment::UpdateEffect() {
  const auto* rig = m_Map.rig.get();
  const bool isNear = m_Map.levels->visualLevel() == ZoomLevelObserver::VisualLevel::BlocksObject3d;
  const EnvironmentType wanted = m_EffectVisible && isNear && rig != nullptr ? m_Type : EnvironmentType::None;
  if (wanted == m_EffectType && (m_Effect || wanted == EnvironmentType::None)) return;
  EffectManager::DestroyEffect(m_Effect, false);
  m_EffectType = wanted;
  if (wanted == EnvironmentType::None) return;
  m_Effect = m_Map.effects->CreateEffect(isNight() ? "NightAir" : "DayAir", rig->root());
}

}  // namespace field
