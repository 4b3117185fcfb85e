#include "field/entities/city_block_visitor.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "field/city/city_block_manager.h"
#include "field/city/city_block_visits.h"
#include "field/entities/character_object_manager.h"
#include "field/loading/map_manager.h"
#include "field/world/map_location_observer.h"
#include "framework/objects/call.h"
#include "tiles/convert.h"

namespace field {

namespace {

std::optional<CityBlockVisitor::Player> FindPlayer() {
  return framework::CallOr(CityBlockVisitor::sources.player, std::optional<CityBlockVisitor::Player>());
}

CharacterObjectController* CharacterOf(const std::optional<CityBlockVisitor::Player>& player) {
  const auto* characters = CharacterObjectManager::instance();
  return player && characters != nullptr ? characters->Get(player->uniqId) : nullptr;
}

// How long the way to a new position takes. Who comes from a rest has not been on it for all that time.
float SecondsOnTheWay(float metres, float sinceLastFix) {
  constexpr float kSlowPace = .8f;  // metres a second
  constexpr float kMostAfterRest = 30;
  return metres < kSlowPace * sinceLastFix ? std::min(metres / kSlowPace, kMostAfterRest) : sinceLastFix;
}

}  // namespace

void CityBlockVisitor::OnUpdate() {
  auto* blocks = CityBlockManager::instance();
  if (blocks == nullptr || !framework::CallOr(sources.isPermissionGranted, true)) return;
  const auto player = FindPlayer();
  const CharacterObjectController* character = CharacterOf(player);
  if (character == nullptr) return;
  if (auto* map = MapManager::instance()) map->LoadAroundPlayer(character->position());
  if (!m_IsListening) return;
  if (player->visitEnabled) {
    blocks->visits().CheckInArea(character->position(), player->circleRadius);
  } else {
    blocks->visits().CheckInAreaNoVisit(character->position(), player->circleRadius);
  }
}

void CityBlockVisitor::OnUpdateLocationInformation(const engine::GeoPoint& location, int deltaSecond) {
  const auto* observer = MapLocationObserver::instance();
  CharacterObjectController* character = CharacterOf(FindPlayer());
  if (!m_IsListening || observer == nullptr || character == nullptr) return;
  const glm::vec3 position = tiles::Convert::CalculateWorldPosition(observer->centerLocation(), location);
  const glm::vec3 now = character->position();
  if (position.x == now.x && position.z == now.z) return;
  character->Move(position, SecondsOnTheWay(glm::distance(position, now), static_cast<float>(deltaSecond)));
}

}  // namespace field
