#include "field/entities/city_block_visitor.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/scene/now.h"
#include "engine/services/services.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_visits.h"
#include "field/entities/character_object_manager.h"
#include "field/loading/map_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/circle.h"
#include "tiles/convert.h"

namespace field {

using framework::GPSManager;

namespace {

// How long the way to a new position takes. Who comes from a rest has not been on it for all that time.
float SecondsOnTheWay(float metres, float sinceLastFix) {
  constexpr float kSlowPace = .8f;  // metres a second
  constexpr float kMostAfterRest = 30;
  return metres < kSlowPace * sinceLastFix ? std::min(metres / kSlowPace, kMostAfterRest) : sinceLastFix;
}

}  // namespace

void CityBlockVisitor::OnStart() {
  m_Listener = GPSManager::AddListenerOfUpdateLocationInformation(
      [this](auto&, const auto& location, int seconds) { OnUpdateLocationInformation(location, seconds); });
}

void CityBlockVisitor::OnDestroy() { GPSManager::RemoveListenerOfUpdateLocationInformation(m_Listener); }

void CityBlockVisitor::OnUpdate() {
  if (engine::Services::Current().location->isSteered()) {
    FollowKeys();
  } else {
    GoOn();
  }
  auto* blocks = m_Map.city.get();
  const auto* gps = GPSManager::instance();
  CharacterObjectController* character = PlayerFigure(m_Map);
  m_Map.centre->SetPlayer(character != nullptr ? &character->object() : nullptr);
  if (blocks == nullptr || character == nullptr || (gps != nullptr && !gps->isPermissionGranted())) return;
  if (m_Map.tiles) m_Map.tiles->LoadAroundPlayer(character->position());
  if (!m_IsListening) return;
  const float radius = m_Game.circle().radius();
  if (m_Game.playerWork()->visitEnabled()) {
    blocks->visits().CheckInArea(character->position(), radius);
  } else {
    blocks->visits().CheckInAreaNoVisit(character->position(), radius);
  }
}

void CityBlockVisitor::OnUpdateLocationInformation(const engine::GeoPoint& location, int deltaSecond) {
  if (m_Way) m_Way->Hear({location, deltaSecond});
  GoOn();
}

// Who steers sees the character go at once, and evenly.
void CityBlockVisitor::FollowKeys() {
  m_Way.reset();
  const auto* gps = GPSManager::instance();
  CharacterObjectController* character = PlayerFigure(m_Map);
  if (!m_IsListening || gps == nullptr || gps->seen().time == 0 || character == nullptr) return;
  const engine::GeoPoint place = gps->isAbroad() ? *gps->location() : gps->seen().place;
  character->Lead(tiles::Convert::CalculateWorldPosition(m_Map.centre->centerLocation(), place));
}

void CityBlockVisitor::GoOn() {
  const double time = engine::RealTime();
  const auto place = m_Map.centre ? m_Map.centre->playerLocation() : std::nullopt;
  if (!m_Way && place) m_Way.emplace(*place);
  const auto step = m_Way && time >= m_RunsUntil ? m_Way->Next(time) : std::nullopt;
  const auto* observer = m_Map.centre.get();
  CharacterObjectController* character = PlayerFigure(m_Map);
  if (!step || !m_IsListening || observer == nullptr || character == nullptr) return;
  const glm::vec3 position = tiles::Convert::CalculateWorldPosition(observer->centerLocation(), step->place);
  const glm::vec3 now = character->position();
  onStep.Raise({observer->centerLocation(), step->place, now, position, step->seconds});
  if (position.x == now.x && position.z == now.z) return;
  const float metres = glm::distance(position, now);
  float seconds = SecondsOnTheWay(metres, static_cast<float>(step->seconds));
  // Who has walked on without a signal is caught up with at a run: it is no ride.
  constexpr float kRun = 7;  // metres a second
  if (step->isWalk && metres > kRun * seconds) m_RunsUntil = time + (seconds = metres / kRun);
  character->Move(position, seconds);
}

}  // namespace field
