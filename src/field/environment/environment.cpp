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
#include "framework/clock/time_manager.h"
#include "save/settings.h"
#include "tiles/open_water.h"
#include "ui/theme/look.h"
#include "ui/theme/night.h"

namespace field {

namespace {

constexpr int kMorning = 7, kEvening = 19;
constexpr float kChangeTime = 2.5f;  // seconds from day to night
constexpr const char* kDayMusic = "BGM_FIELD_01";
constexpr const char* kNightMusic = "BGM_NIGHT";

}  // namespace

int HourOfDevice() {
  const auto now = framework::OnPlayersClock(std::time(nullptr));
  return static_cast<int>((now - std::chrono::floor<std::chrono::days>(now)) / std::chrono::hours(1));
}

bool Environment::IsNightNow(const save::Settings& settings) {
  const int hour = localHour();
  return settings.nightMode && (hour < kMorning || hour >= kEvening);
}

void Environment::OnCreate() {
  sun_ = object().GetOrAdd<engine::Light>();
  sun_->intensity = 1;
}

std::string Environment::GetFieldBgmSoundId(const std::string& soundId) const {
  if (type_ == EnvironmentType::Nighttime && soundId == kDayMusic) return kNightMusic;
  if (type_ == EnvironmentType::Daytime && soundId == kNightMusic) return kDayMusic;
  return soundId;
}

void Environment::OnLateUpdate() {
  Setup(IsNightNow(settings_) ? EnvironmentType::Nighttime : EnvironmentType::Daytime,
        map_.city && map_.city->selection().remoteMode());
  if (change_ < 1) {
    change_ = std::min(1.f, change_ + engine::Engine::Current().clock().delta / kChangeTime);
    Apply(Mix(from_, to_, change_));
  }
  UpdateEffect();
  if (map_.drawnMap && map_.tiles) {
    constexpr float kFromAfar = 15;  // map level below which regions cover the drawn map
    const float farness = std::clamp(kFromAfar + 1 - map_.tiles->displayMapLevel(), 0.f, 1.f);
    map_.drawnMap->SetEnvironmentColor(shown_.sea, shown_.LandFrom(map_.tiles->displayMapLevel()),
                                       shown_.shores * farness, shown_.lamps * (1 - farness));
  }
  if (auto* main = map_.mainCamera.get()) {
    constexpr float kLow = .5f;
    engine::Camera& camera = main->cacheCamera();
    camera.resolution = settings_.isLowResolution ? kLow : 1;
    using enum ZoomLevelObserver::VisualLevel;
    const bool isFromAfar =
        map_.levels->visualLevel() >= Municipalities && !main->IsMode(MainCamera::PlayerCreation);
    // The background is the sea only where the map is loaded; otherwise missing land would look like sea.
    const bool isSea =
        isFromAfar && map_.drawnMap && map_.rig && map_.drawnMap->IsThere(map_.rig->root().position());
    // The background is the haze at the end of the ground or, when zoomed out, the sea beyond the map.
    camera.background = isSea ? ui::theme::Rgb(tiles::kOpenWater) * shown_.sea : glm::vec4(shown_.fog, 1);
    if (map_.drawnMap) map_.drawnMap->SetWaterBehind(isSea);
  }
}

void Environment::Setup(EnvironmentType type, bool remoteMode) {
  if (type == type_ && remoteMode == remoteMode_) return;
  const EnvironmentType before = std::exchange(type_, type);
  remoteMode_ = remoteMode;
  from_ = shown_;
  to_ = LookOf(isNight(), remoteMode);
  const bool isDusk = before != type && before != EnvironmentType::None;
  change_ = isDusk ? 0 : 1;
  if (!isDusk) Apply(to_);
  if (type != before) onTypeChanged.Raise(type);
}

void Environment::Apply(const EnvironmentLook& look) {
  shown_ = look;
  if (map_.city) map_.city->SetEnvironmentColor(look.blocks);
  ui::theme::night.share = look.lamps;
  engine::Ambience::Current().light = look.ambient;
  engine::Ambience::Current().fogColour = look.fog;
  sun_->colour = look.sun;
  sun_->softness = look.softness;
}

// Starts and stops petals and fireflies, which are visible only near the ground.
void Environment::UpdateEffect() {
  const auto* rig = map_.rig.get();
  const bool isNear = map_.levels->visualLevel() == ZoomLevelObserver::VisualLevel::BlocksObject3d;
  const EnvironmentType wanted = effectVisible_ && isNear && rig != nullptr ? type_ : EnvironmentType::None;
  if (wanted == effectType_ && (effect_ || wanted == EnvironmentType::None)) return;
  EffectManager::DestroyEffect(effect_, false);
  effectType_ = wanted;
  if (wanted == EnvironmentType::None) return;
  effect_ = map_.effects->CreateEffect(isNight() ? "NightAir" : "DayAir", rig->root());
}

}  // namespace field
