#include "framework/location/gps_manager.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <utility>

#include "engine/scene/maths.h"
#include "engine/services/services.h"
#include "framework/connection/connection_manager.h"
#include "framework/maths/map_math.h"

namespace framework {

namespace {

using engine::Sensors;
using Status = engine::Location::Status;

constexpr int kInterval = 10;        // seconds between two positions recorded in the background
constexpr int kMaxWaitSeconds = 20;  // most seconds to wait for the start of the location service

bool IsConnected() { return ConnectionManager::session() != ConnectionManager::Session::None; }

// Whether nobody walks this far between two fixes. `silence` is the time in seconds in which the position was
// unknown.
bool IsLeap(const engine::GeoPoint& from, const engine::GeoPoint& to, std::int64_t silence = 0) {
  constexpr double kLeap = 1000, kApart = 80, kWalk = 2;  // metres; metres; metres per second
  constexpr std::int64_t kUnderground = 120;              // after so long, a ride is likelier than a run
  const double metres = MapMath::CalculateDistanceHubeny(from, to);
  return metres > kLeap || (silence > kUnderground && metres > kApart + kWalk * static_cast<double>(silence));
}

// Converts a rotation from the device's right-handed axes to the left-handed axes of the map.
glm::quat ToMap(const glm::quat& q) { return {q.w, -q.x, -q.y, q.z}; }

// Returns the magnetic field along the axes of the screen in its current orientation.
glm::vec3 OnScreen(const glm::vec3& field, Sensors::Orientation orientation) {
  switch (orientation) {
    case Sensors::Orientation::PortraitUpsideDown:
      return {-field.x, -field.y, field.z};
    case Sensors::Orientation::LandscapeLeft:
      return {-field.y, field.x, field.z};
    case Sensors::Orientation::LandscapeRight:
      return {field.y, -field.x, field.z};
    case Sensors::Orientation::Portrait:
      break;
  }
  return field;
}

// Returns how the device is held, as a rotation on the map, or nothing where the magnetic field points
// straight down.
std::optional<glm::quat> Attitude(const Sensors& sensors) {
  const glm::quat attitude = ToMap(sensors.attitude());
  const glm::vec3 down = engine::Normalise(sensors.gravity());
  const glm::vec3 field = OnScreen(sensors.magneticVector(), sensors.orientation);
  const glm::vec3 north = field - glm::dot(down, field) * down;
  if (north == glm::vec3(0)) return std::nullopt;
  const glm::quat fromNorth = ToMap(glm::inverse(engine::LookRotation(north, {1, 0, 0, 0}, -down)));
  return fromNorth * glm::inverse(attitude) * engine::FromEuler({0, 0, 180}) * attitude;
}

}  // namespace

void GPSManager::OnCreateSingleton() { service_ = engine::Services::Current().location; }
void GPSManager::OnDestroySingleton() { service_->Stop(); }

void GPSManager::OnUpdate() {
  if (isInitialized() && GoesByDevice()) seen_ = service_->GetData();
  if (isPermissionGranted() && routine_.ended()) routine_ = Run(FollowService());
  if (IsConnected()) UpdateRotations();
}

bool GPSManager::isInitialized() const { return service_->GetStatus() == Status::Running; }

void GPSManager::SetPermission(bool granted) {
  const Permission permission = granted ? Permission::Granted : Permission::Denied;
  if (permission == permission_) return;
  permission_ = permission;
  routine_.Stop();
  if (!granted) service_->Stop();
}

// ---- Positions

engine::Steps GPSManager::FollowService() {
  co_await engine::NextFrame{};
  service_->Start();
  int wait = kMaxWaitSeconds;
  for (; wait > 0; --wait) {
    const Status status = service_->GetStatus();
    if (status != Status::Starting && status != Status::Stopped) break;
    co_await engine::Seconds{1};
  }
  if (wait == 0 || !isInitialized()) {
    ReportInitialized(false);
    service_->Stop();
    co_return;
  }

  engine::Fix first;
  while ((first = service_->GetData()).time == 0) co_await engine::NextFrame{};
  const std::int64_t seconds = (first.time - std::exchange(locationLastTimestamp_, first.time)) / 1000;
  const auto before = std::exchange(location_, WithinArea(first.place));
  ReportInitialized(true);
  // The player may have gone on while the position was unknown.
  if (before && before != location_ && GoesByDevice())
    onUpdateLocationInformation_.Raise(*this, *location_,
                                       IsLeap(*before, *location_, seconds) ? 0 : static_cast<int>(seconds));

  for (; isInitialized(); co_await engine::NextFrame{}) UpdateLocationInformation();
  service_->Stop();
}

void GPSManager::ReportInitialized(bool success) {
  onInitialized_.Raise(*this, success);
  initialized_ = true;
}

GPSManager::InitializedEvent::Id GPSManager::AddListenerOfInitialized(InitializedEvent::Listener call) {
  GPSManager* manager = instance();
  if (manager == nullptr) return 0;
  if (manager->initialized_) call(*manager, manager->isInitialized());
  return manager->onInitialized_.Add(std::move(call));
}

bool GPSManager::GoesByDevice() const {
  return takesFixes && IsConnected() && (isInFront_ || backgroundActive_);
}

void GPSManager::UpdateLocationInformation() {
  if (!GoesByDevice()) return;
  const engine::Fix& data = seen_;
  locationLastTimestamp_ = std::min(locationLastTimestamp_, data.time);  // the clock may have been set back
  const std::int64_t seconds = data.time / 1000 - locationLastTimestamp_ / 1000;
  if (seconds <= 0) return;
  const GeoPoint location = WithinArea(data.place);
  if (location == location_) return;

  const bool leapt = IsLeap(*location_, location);
  location_ = location;
  locationLastTimestamp_ = data.time;
  onUpdateLocationInformation_.Raise(*this, location, leapt ? 0 : static_cast<int>(seconds));
}

engine::GeoPoint GPSManager::WithinArea(const GeoPoint& location) const {
  return !playingArea_ || playingArea_->contains(location) ? location : playingArea_->within;
}

// Sets the area in which the game can be played. Also takes over the newest fix, because the map is about to
// use the location, which may be old by now.
void GPSManager::SetPlayingArea(PlayingArea area) {
  playingArea_ = std::move(area);
  if (!location_) return;
  if (const engine::Fix& now = service_->GetData(); now.time != 0) location_ = now.place;
  location_ = WithinArea(*location_);
}

// ---- Rotations

void GPSManager::UpdateRotations() {
  const Sensors& sensors = *engine::Services::Current().sensors;
  const float heading = sensors.trueHeading();
  const glm::quat raw = sensors.attitude();
  const bool isTurned = std::exchange(compassRotationRaw_, heading) != heading;
  const bool isTilted = std::exchange(attitudeRaw_, raw) != raw;
  if (isTurned) onUpdateCompassInformation_.Raise(*this, engine::FromEuler({0, -heading, 0}));
  if (!isTurned && !isTilted) return;
  if (const auto attitude = Attitude(sensors)) onUpdateGyroInformation_.Raise(*this, *attitude);
}

// ---- Background

void GPSManager::SetBackgroundEnabled(bool on, std::optional<DateTime> endTime) {
  backgroundEnabled_ = on;
  backgroundEndDateTime_ = endTime;
}

void GPSManager::OnFocus(bool focused) {
  isInFront_ = focused;
  if (!isInitialized()) return;
  if (focused) {
    service_->SetBackgroundMode(false, 1, 0);
    return;
  }
  std::int64_t seconds = 0;  // 0: no time limit
  if (backgroundEndDateTime_) {
    const std::int64_t end = TimeManager::DateToUnixTime(*backgroundEndDateTime_);
    seconds = (end * 1000 - clock_()) / 1000;
  }
  const bool over = backgroundEndDateTime_ && seconds <= 0;
  service_->SetBackgroundMode(backgroundEnabled_ && backgroundActive_ && !over, kInterval, seconds);
}

}  // namespace framework
