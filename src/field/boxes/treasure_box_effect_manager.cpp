#include "field/boxes/treasure_box_effect_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "field/entities/things/treasure_box_object_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "ui/widgets/sound_setting.h"

namespace field {
using glm::vec3;

namespace {

constexpr float TimeBoxUpdate = 1, TimeEffectLast = .2f;  // seconds
constexpr const char* EffectNameOfDisappear = "500100202";

struct Acquisition {
  int modelId;
  const char *effect, *sound;
};
constexpr Acquisition kAcquisitions[] = {
    {279991000, "500100404", "SE_APPEAR_CHEST"},   {600001001, "500100401", "SE_APPEAR_CHEST"},
    {600002001, "500100402", "SE_APPEAR_CHEST"},   {600003001, "500100403", "SE_APPEAR_CHEST_2"},
    {600004001, "500100404", "SE_APPEAR_CHEST_2"}, {600005001, "500100405", "SE_APPEAR_CHEST_3"},
    {600005002, "500100405", "SE_APPEAR_CHEST_3"}, {600006001, "500100402", "SE_APPEAR_CHEST"},
    {600007001, "500100403", "SE_APPEAR_CHEST"},   {600008001, "500100404", "SE_APPEAR_CHEST_2"}};

// A model that nobody knows looks like the plainest.
const Acquisition& AcquisitionOf(int modelId) {
  const auto* found = std::ranges::find(kAcquisitions, modelId, &Acquisition::modelId);
  return found != std::end(kAcquisitions) ? *found : kAcquisitions[1];
}

const std::vector<int> kNonEffective[] = {{600001001, 600002001, 600003001, 600004001, 600005001},
                                          {600006001, 600007001, 600008001}};

void PlaySound(const char* id) { ui::SoundSetting::PlaySound(id); }

}  // namespace

void TreasureBoxEffectManager::OnCreate() {
  m_Map.centre->AddListenerOfReset(*this, [this](const vec3& worldShift) {
    for (const auto& schedule : m_ScheduleList) {
      schedule->position += worldShift;
      schedule->flight.Shift(worldShift);
    }
  });
}

void TreasureBoxEffectManager::Put(const std::string& uniqId, int modelId, const vec3& position,
                                   const vec3& lookAtPosition) {
  Start({.uniqId = uniqId, .modelId = modelId, .position = position}, lookAtPosition);
}

void TreasureBoxEffectManager::PutNonEffective(int type, const vec3& position, const vec3& lookAtPosition) {
  const std::vector<int>& models = kNonEffective[std::clamp(type, 0, 1)];
  const unsigned count = ++m_NonEffectiveCounter;
  Start({.uniqId = fmt::format("DUMMY-{}", count),
         .modelId = models[count % models.size()],
         .position = position,
         .got = false},
        lookAtPosition);
}

void TreasureBoxEffectManager::Start(Schedule schedule, const vec3& lookAtPosition) {
  schedule.time = TimeBoxUpdate;
  const vec3 way = schedule.position - lookAtPosition;  // boxes look south
  if (m_Map.boxObjects)
    m_Map.boxObjects->Activate(schedule.uniqId, schedule.modelId, schedule.position,
                               glm::degrees(std::atan2(way.x, way.z)), true);
  PlaySound(AcquisitionOf(schedule.modelId).sound);
  m_ScheduleList.push_back(std::make_shared<Schedule>(std::move(schedule)));
}

void TreasureBoxEffectManager::TakeAway(const std::string& uniqId) const {
  if (m_Map.boxObjects) m_Map.boxObjects->Release(uniqId);
}

void TreasureBoxEffectManager::Clear() {
  for (const auto& schedule : std::exchange(m_ScheduleList, {})) {
    TakeAway(schedule->uniqId);
    EffectManager::DestroyEffect(schedule->effect, true);
  }
}

void TreasureBoxEffectManager::OnUpdate() {
  if (!m_TargetPosition) return;
  const float delta = engine::Engine::Current().clock().delta;
  const auto schedules = m_ScheduleList;  // a listener may clear them
  for (const auto& schedule : schedules) {
    if (std::ranges::find(m_ScheduleList, schedule) == m_ScheduleList.end()) continue;
    if (Advance(schedule, delta)) std::erase(m_ScheduleList, schedule);
  }
}

bool TreasureBoxEffectManager::Advance(const std::shared_ptr<Schedule>& schedule, float delta) {
  Schedule& s = *schedule;
  if (!s.isFlying) {
    s.time -= delta;
    if (s.time >= 0) return false;
    TakeAway(s.uniqId);
    if (!s.got) {
      m_Map.effects->CreateEffectOneShot(EffectNameOfDisappear, {.position = s.position});
      PlaySound("SE_DISAPPEAR_MONS");
      return true;
    }
    s.isFlying = true;
    s.flight = EnergyFlight(s.position, m_Random);
    s.time = TimeEffectLast;
    s.effect = m_Map.effects->CreateEffect(AcquisitionOf(s.modelId).effect,
                                           [schedule] { return EffectPlace{schedule->flight.position()}; });
    PlaySound("SE_GET_CHEST");
    return false;
  }
  s.flight.Advance(delta, *m_TargetPosition, m_Random);
  if (s.flight.phase() == EnergyFlight::Phase::MoveToPlayer && s.check && m_OnArrive) {
    s.check = !m_OnArrive(s.flight.position());
  }
  if (s.flight.phase() != EnergyFlight::Phase::Arrived) return false;
  s.time -= delta;
  if (s.time >= 0) return false;
  EffectManager::DestroyEffect(s.effect, true);
  return true;
}

}  // namespace field
