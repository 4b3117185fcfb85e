#include "field/player/city_block_visitor.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <utility>

#include "engine/scene/now.h"
#include "engine/services/services.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_visits.h"
#include "field/loading/map_manager.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/circle.h"
#include "tiles/convert.h"

namespace field {

using framework::GPSManager;

namespace {

// Returns the seconds in which the character goes to a new position. That is a little longer than until the
// next one, so that it doesn't stop at each, but after a rest shorter than the time since the last one.
float SecondsOnTheWay(float metres, const framework::PlausibleWay::Step& step) {
  constexpr float kSlowPace = .8f, kRun = 6;  // metres per second
  constexpr float kLonger = 3, kMostAfterRest = 30;
  const auto sinceLast = static_cast<float>(step.seconds);
  if (sinceLast == 0) return 0;
  const bool isRest = metres < kSlowPace * sinceLast;
  const float seconds = kLonger + (isRest ? std::min(metres / kSlowPace, kMostAfterRest) : sinceLast);
  return step.isOnFoot ? std::max(seconds, metres / kRun) : seconds;
}

}  // namespace

void CityBlockVisitor::OnStart() {
  listener_ = GPSManager::AddListenerOfUpdateLocationInformation(
      [this](const GPSManager& gps, const auto& location, int seconds) {
        OnUpdateLocationInformation(location, seconds, gps.seen().accuracy / 2);
      });
}

void CityBlockVisitor::OnDestroy() { GPSManager::RemoveListenerOfUpdateLocationInformation(listener_); }

void CityBlockVisitor::OnUpdate() {
  if (engine::Services::Current().location->isSteered()) {
    FollowKeys();
  } else {
    GoOn();
  }
  auto* blocks = map_.city.get();
  const auto* gps = GPSManager::instance();
  CharacterObjectController* character = PlayerFigure(map_);
  map_.centre->SetPlayer(character != nullptr ? &character->object() : nullptr);
  if (blocks == nullptr || character == nullptr || (gps != nullptr && !gps->isPermissionGranted())) return;
  if (map_.tiles) map_.tiles->LoadAroundPlayer(character->position());
  if (!isListening_) return;
  const float radius = game_.circle().radius();
  if (game_.playerWork()->visitEnabled()) {
    blocks->visits().CheckInArea(character->position(), radius);
  } else {
    blocks->visits().CheckInAreaNoVisit(character->position(), radius);
  }
}

void CityBlockVisitor::OnUpdateLocationInformation(const engine::GeoPoint& location, int deltaSecond,
                                                   double jitter) {
  if (way_) way_->Hear({location, deltaSecond, jitter});
  GoOn();
}

// Moves the character with the player's keys, immediately and evenly.
void CityBlockVisitor::FollowKeys() {
  way_.reset();
  missed_.reset();
  const auto* gps = GPSManager::instance();
  CharacterObjectController* character = PlayerFigure(map_);
  if (!isListening_ || gps == nullptr || gps->seen().time == 0 || character == nullptr) return;
  const engine::GeoPoint place = gps->isAbroad() ? *gps->location() : gps->seen().place;
  const glm::vec3 position = tiles::Convert::CalculateWorldPosition(map_.centre->centerLocation(), place);
  // Only another place is a step: far from the map's centre, the position of the same place is rounded.
  if (std::exchange(target_, place) == place) {
    character->object().SetPosition(position);
  } else {
    character->Lead(position);
  }
}

void CityBlockVisitor::GoOn() {
  const auto place = map_.centre ? map_.centre->playerLocation() : std::nullopt;
  if (!way_ && place) way_.emplace(*place);
  auto step = way_ ? way_->Next(engine::RealTime()) : std::nullopt;
  const auto* observer = map_.centre.get();
  CharacterObjectController* character = PlayerFigure(map_);
  const bool follows = isListening_ && observer != nullptr && character != nullptr;
  if (step && !follows) missed_ = step;
  if (!step) step = missed_;
  if (!step || !follows) return;
  const bool isLeftBehind = std::exchange(missed_, {}).has_value();
  const glm::vec3 position = tiles::Convert::CalculateWorldPosition(observer->centerLocation(), step->place);
  const glm::vec3 now = character->position();
  onStep.Raise({observer->centerLocation(), step->place, now, position, step->seconds});
  const float metres = glm::distance(position, now);
  constexpr float kStands = .01f;  // metres; smaller differences are only rounding
  if (metres < kStands || (std::exchange(target_, step->place) == step->place && character->isMoving()))
    return;
  // Whoever was left behind doesn't run across the blocks between.
  character->Move(position, isLeftBehind ? 0 : SecondsOnTheWay(metres, *step));
}

}  // namespace field
