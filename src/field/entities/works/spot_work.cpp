#include "field/entities/works/spot_work.h"

#include <spdlog/spdlog.h>

#include <glm/geometric.hpp>
#include <limits>

#include "framework/clock/time_manager.h"
#include "framework/maths/map_math.h"
#include "framework/text/numbers.h"
#include "network/records/spots.h"
#include "state/game/game.h"
#include "state/game/reading/reading.h"
#include "state/game/session/spot_attributes.h"
#include "tiles/convert.h"

namespace field {

namespace {

using framework::TimeManager;
using std::chrono::days;
using std::chrono::minutes;

constexpr std::int64_t kNever = std::numeric_limits<std::int64_t>::max();
constexpr std::int64_t kExpireTime = 60'000, kLongTimeExpireTime = 86'400'000;

// Reads a time. Returns -1 if the text isn't a number.
template <class Number = std::int64_t>
Number ReadTime(const std::string& text) {
  return framework::ReadNumber<Number>(text, -1);
}

framework::DateTime DateOf(std::int64_t time) { return TimeManager::UnixTimeToDate(time / 1000); }
auto DayOf(std::int64_t time) { return std::chrono::floor<days>(DateOf(time)); }
int MinuteOf(std::int64_t time) {
  return static_cast<int>(std::chrono::floor<minutes>(DateOf(time) - DayOf(time)).count());
}

engine::GeoPoint LocationOf(const network::records::SpotsResponse& spot) {
  if (!spot.location) return {};
  return {framework::ReadNumber(spot.location->latitude, 0.),
          framework::ReadNumber(spot.location->longitude, 0.)};
}

void Replace(std::string& text, const std::string& other) {
  if (!other.empty()) text = other;
}

}  // namespace

SpotWork::SpotWork(std::string id, std::string name, Fixture fixture, const engine::GeoPoint& place)
    : uniqId(std::move(id)), displayName(std::move(name)), location(place), spotFixture(std::move(fixture)) {}

SpotWork::SpotWork(const network::records::SpotsResponse& spot, state::Game& game)
    : SpotWork(spot.id, spot.displayName, game.tables.GetSpotFixtures(spot.fixtureId), LocationOf(spot)) {
  Setup(spot, game.work.spotAttributes());
}

void SpotWork::Setup(const network::records::SpotsResponse& spot, state::SpotAttributes& attributes) {
  Replace(displayName, spot.displayName);  // in the player's language; the tile's name is Japanese
  name = spot.name;
  description = spot.description;
  pictureId = spot.pictureId;
  circleRadius = static_cast<float>(spot.circleRadius);
  visibleCircle = spot.visibleCircle;
  checkinCount = spot.checkinCount;
  availablePeriodStartTime = ReadTime(spot.availablePeriodStartTime);
  availablePeriodEndTime = ReadTime(spot.availablePeriodEndTime);
  availableTimeStartTime = ReadTime<int>(spot.availableTimeStartTime);
  availableTimeEndTime = ReadTime<int>(spot.availableTimeEndTime);
  firstCheckinTime = ReadTime(spot.firstCheckinTime);
  latestCheckinTime = ReadTime(spot.latestCheckinTime);
  lastUpdatedTime = state::NowMilliseconds();
  if (availablePeriodEndTime >= 0 && availablePeriodEndTime < availablePeriodStartTime) {
    spdlog::warn("The period of spot {} ends before it begins: it stays closed", uniqId);
    availablePeriodStartTime = -1;
    availablePeriodEndTime = 0;
  }

  attributeCheckinCounts_.clear();
  checkinCode.clear();
  checkinActions.clear();
  logoAttributeId_ = logoId = 0;
  for (const auto& record : spot.attributes) {  // later attributes replace earlier ones
    const auto attribute = attributes.Update(record);
    attributeCheckinCounts_[attribute->id] = record.checkinCount;
    if (!attribute->isAvailable()) continue;
    Replace(description, record.spotDescription);
    Replace(pictureId, record.spotPictureId);
    Replace(checkinCode, record.spotCheckinCode);
    if (!record.spotCheckinActions.empty()) checkinActions = record.spotCheckinActions;
    if (record.logoId <= 0) continue;
    logoAttributeId_ = attribute->id;
    logoId = attribute->logoId;
  }
  ForceUpdateState();
  initialized_ = true;
  told_.reset();
}

void SpotWork::Checkin(const network::records::Spots::SpotsCheckinResponse& checkin) {
  checkinCount = checkin.checkinCount;
  latestCheckinTime = ReadTime(checkin.checkinTime);
  if (firstCheckinTime < 0) firstCheckinTime = latestCheckinTime;
  for (const auto& record : checkin.attributes)
    attributeCheckinCounts_[record.attributeId] = record.checkinCount;
  ForceUpdateState();
}

int SpotWork::GetAttributeCheckInCount(int spotAttributeId) const {
  const auto found = attributeCheckinCounts_.find(spotAttributeId);
  return found == attributeCheckinCounts_.end() ? 0 : found->second;
}

bool SpotWork::IsObjectVisible() const {
  constexpr std::int64_t kDay = 86'400'000;
  return isVisible && isActive && spotState != SpotState::After &&
         state::NowMilliseconds() >= availablePeriodStartTime - kDay;
}

bool SpotWork::IsExpired() const {
  const std::int64_t now = state::NowMilliseconds();
  return now - lastUpdatedTime > kExpireTime || DayOf(now) != DayOf(lastUpdatedTime);
}
bool SpotWork::IsLongTimeExpired() const {
  return state::NowMilliseconds() - lastUpdatedTime > kLongTimeExpireTime;
}

// ---- States

// Returns the state at a time. The period includes both of its ends, and the opening hours include their
// whole last minute.
SpotState SpotWork::GetState(std::int64_t time) const {
  if (availablePeriodStartTime >= 0 && time < availablePeriodStartTime) return SpotState::Before;
  if (availablePeriodEndTime >= 0 && time > availablePeriodEndTime) return SpotState::After;
  if (availableTimeStartTime < 0 || availableTimeEndTime < 0) return SpotState::Active;
  const int minute = MinuteOf(time);
  const bool isLate = minute >= availableTimeStartTime, isEarly = minute <= availableTimeEndTime;
  const bool overMidnight = availableTimeEndTime < availableTimeStartTime;
  return (overMidnight ? isLate || isEarly : isLate && isEarly) ? SpotState::Active : SpotState::Deactive;
}

// Allows one check-in per day.
SpotCheckinState SpotWork::GetCheckinState() const {
  const bool isToday = latestCheckinTime >= 0 && DayOf(latestCheckinTime) == DayOf(state::NowMilliseconds());
  return isToday ? SpotCheckinState::DisableByTime : SpotCheckinState::Enable;
}

void SpotWork::ForceUpdateState() {
  const std::int64_t now = state::NowMilliseconds();
  spotState = GetState(now);
  spotCheckinState = GetCheckinState();
  UpdateNextStateChangeTime(now);
}

std::optional<std::int64_t> SpotWork::nextStateChangeTime() const {
  return nextStateChangeTime_ == kNever ? std::nullopt : std::optional(nextStateChangeTime_);
}

void SpotWork::UpdateNextStateChangeTime(std::int64_t now) {
  nextStateChangeTime_ = kNever;
  const SpotState state = GetState(now);
  if (state == SpotState::After) return;
  const std::int64_t from = state == SpotState::Before ? availablePeriodStartTime : now;
  const int minute = MinuteOf(from);
  const auto next = [day = DayOf(from)](int minuteOfDay, bool tomorrow) {
    return TimeManager::DateToUnixTime(day + days(tomorrow) + minutes(minuteOfDay)) * 1000;
  };
  if (state == SpotState::Before) {  // the spot may open later on its first day
    const bool opensLater = GetState(from) == SpotState::Deactive && minute < availableTimeStartTime;
    nextStateChangeTime_ = opensLater ? next(availableTimeStartTime, false) : from;
  } else if (state == SpotState::Deactive) {
    nextStateChangeTime_ = next(availableTimeStartTime, minute > availableTimeStartTime);
  } else if (availableTimeStartTime >= 0 && availableTimeEndTime >= 0) {
    nextStateChangeTime_ = next(availableTimeEndTime, minute > availableTimeEndTime);
  }
  if (availablePeriodEndTime >= 0)
    nextStateChangeTime_ = std::min(nextStateChangeTime_, availablePeriodEndTime);
  if (spotCheckinState == SpotCheckinState::DisableByTime) {
    const auto midnight = DayOf(latestCheckinTime) + days(1);
    nextStateChangeTime_ =
        std::min(nextStateChangeTime_, TimeManager::DateToUnixTime(framework::DateTime(midnight)) * 1000);
  }
}

// ---- Every frame

bool SpotWork::IsInReach(const Player& player) const {
  if (!player) return false;
  const glm::vec3 position = tiles::Convert::CalculateWorldPosition(player->centre, location);
  return glm::distance(position, player->position) - circleRadius < player->radius;
}

std::optional<double> SpotWork::GetDistance(const Player& player) const {
  if (!player) return std::nullopt;
  const auto from = tiles::Convert::WorldPositionToLocation(player->centre, player->position);
  return framework::MapMath::CalculateDistanceHubeny(from, location);
}

void SpotWork::Update(const Player& player, const state::SpotAttributes& attributes) {
  if (!initialized_ || !isActive) return;
  if (state::NowMilliseconds() > nextStateChangeTime_) ForceUpdateState();
  isInsideDistance = IsInReach(player);
  ChooseLogo(attributes);
  const std::tuple now{spotState, spotCheckinState, isInsideDistance, logoId, IsObjectVisible()};
  if (std::exchange(told_, now) != now) onUpdateState.Raise(*this, spotState);
}

// If the logo is missing or no longer valid, replaces it with the logo of another attribute.
void SpotWork::ChooseLogo(const state::SpotAttributes& attributes) {
  if (logoId > 0 && attributes.GetEnabled(logoAttributeId_)) return;
  for (const auto& [id, count] : attributeCheckinCounts_) {
    const auto other = attributes.GetEnabled(id);
    if (!other || other->logoId <= 0) continue;
    logoAttributeId_ = id;
    logoId = other->logoId;
  }
}

}  // namespace field
