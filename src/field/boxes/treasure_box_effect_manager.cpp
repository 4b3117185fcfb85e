#include "field/boxes/treasure_box_effect_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "field/entities/things/treasure_box_object_manager.h"
#include "field/look/box_models.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "ui/widgets/sound_setting.h"

namespace field {
using glm::vec3;

namespace {

constexpr float kBoxUpdate = 1, kEffectLasts = .2f;  // seconds
constexpr const char* kDisappearing = "500100202";

// How a box appears, and what flies out of it, in the colour of the box.
struct Acquisition {
  int modelId;
  const char *appearing, *sound, *content;
};
constexpr Acquisition kAcquisitions[] = {{kWrappedBox, "500100301", "SE_APPEAR_CHEST", "500100401"},
                                         {279991000, "500100304", "SE_APPEAR_CHEST", "500100404"},
                                         {600001001, "500100301", "SE_APPEAR_CHEST", "500100401"},
                                         {600002001, "500100302", "SE_APPEAR_CHEST", "500100402"},
                                         {600003001, "500100303", "SE_APPEAR_CHEST_2", "500100403"},
                                         {600004001, "500100304", "SE_APPEAR_CHEST_2", "500100404"},
                                         {600005001, "500100305", "SE_APPEAR_CHEST_3", "500100405"},
                                         {600005002, "500100305", "SE_APPEAR_CHEST_3", "500100405"},
                                         {600006001, "500100302", "SE_APPEAR_CHEST", "500100402"},
                                         {600007001, "500100303", "SE_APPEAR_CHEST", "500100403"},
                                         {600008001, "500100304", "SE_APPEAR_CHEST_2", "500100404"}};

// An unknown model gets what the wrapped box has.
const Acquisition& AcquisitionOf(int modelId) {
  const auto* found = std::ranges::find(kAcquisitions, modelId, &Acquisition::modelId);
  return found != std::end(kAcquisitions) ? *found : kAcquisitions[0];
}

}  // namespace

void TreasureBoxEffectManager::OnCreate() {
  map_.centre->AddListenerOfReset(*this, [this](const vec3& worldShift) {
    for (const auto& schedule : boxes_) {
      schedule->position += worldShift;
      schedule->flight.Shift(worldShift);
    }
  });
}

void TreasureBoxEffectManager::Put(const std::string& uniqId, int modelId, const vec3& position,
                                   const vec3& lookAtPosition) {
  Start({.uniqId = uniqId, .modelId = modelId, .position = position}, lookAtPosition);
}

void TreasureBoxEffectManager::PutNonEffective(const vec3& position, const vec3& lookAtPosition) {
  Start({.uniqId = fmt::format("DUMMY-{}", ++nonEffectiveCounter_),
         .modelId = kWrappedBox,
         .position = position,
         .got = false},
        lookAtPosition);
}

void TreasureBoxEffectManager::Start(Schedule schedule, const vec3& lookAtPosition) {
  schedule.time = kBoxUpdate;
  const vec3 way = schedule.position - lookAtPosition;  // models face -z, so +z must point away from there
  const Acquisition& acquisition = AcquisitionOf(schedule.modelId);
  if (auto* boxes = map_.boxObjects.get()) {
    boxes->Activate(schedule.uniqId, schedule.modelId, schedule.position,
                    glm::degrees(std::atan2(way.x, way.z)), false);
    boxes->Get(schedule.uniqId)->view().Appear();
    map_.effects->CreateEffectOneShot(acquisition.appearing, {.position = schedule.position});
  }
  ui::SoundSetting::PlaySound(acquisition.sound, schedule.position);
  boxes_.push_back(std::make_shared<Schedule>(std::move(schedule)));
}

void TreasureBoxEffectManager::TakeAway(const std::string& uniqId) const {
  if (map_.boxObjects) map_.boxObjects->Release(uniqId);
}

void TreasureBoxEffectManager::Clear() {
  for (const auto& schedule : std::exchange(boxes_, {})) {
    TakeAway(schedule->uniqId);
    EffectManager::DestroyEffect(schedule->effect, true);
  }
}

void TreasureBoxEffectManager::OnUpdate() {
  if (!targetPosition_) return;
  const float delta = engine::Engine::Current().clock().delta;
  const auto schedules = boxes_;  // a copy, because a listener may clear the list
  for (const auto& schedule : schedules) {
    if (std::ranges::find(boxes_, schedule) == boxes_.end()) continue;
    if (Advance(schedule, delta)) std::erase(boxes_, schedule);
  }
}

bool TreasureBoxEffectManager::Advance(const std::shared_ptr<Schedule>& schedule, float delta) {
  Schedule& s = *schedule;
  if (!s.isFlying) {
    s.time -= delta;
    if (s.time >= 0) return false;
    TakeAway(s.uniqId);
    if (!s.got) {
      map_.effects->CreateEffectOneShot(kDisappearing, {.position = s.position});
      ui::SoundSetting::PlaySound("SE_DISAPPEAR_MONS", s.position);
      return true;
    }
    s.isFlying = true;
    s.flight = EnergyFlight(s.position, random_);
    s.time = kEffectLasts;
    s.effect = map_.effects->CreateEffect(AcquisitionOf(s.modelId).content,
                                          [schedule] { return EffectPlace{schedule->flight.position()}; });
    ui::SoundSetting::PlaySound("SE_GET_CHEST", s.position);
    return false;
  }
  s.flight.Advance(delta, *targetPosition_, random_);
  if (s.flight.phase() == EnergyFlight::Phase::MoveToPlayer && s.check && onArrive_) {
    s.check = !onArrive_(s.flight.position());
  }
  if (s.flight.phase() != EnergyFlight::Phase::Arrived) return false;
  s.time -= delta;
  if (s.time >= 0) return false;
  EffectManager::DestroyEffect(s.effect, true);
  return true;
}

}  // namespace field
