#pragma once

#include <cstdint>
#include <functional>
#include <glm/gtc/quaternion.hpp>
#include <memory>
#include <optional>

#include "engine/geo/geo_point.h"
#include "engine/scene/event.h"
#include "engine/services/location.h"
#include "framework/clock/time_manager.h"
#include "framework/objects/singleton.h"

namespace framework {

// Decides which positions of the device the game goes by, and tells them to everyone who follows the player.
// One object of the first scene owns it. Once the player has allowed it, it starts the location service, and
// starts it again whenever that fails or stops.
class GPSManager : public SingletonBehaviour<GPSManager> {
 public:
  enum class Permission { None, Granted, Denied };
  using GeoPoint = engine::GeoPoint;

  explicit GPSManager(engine::UnixClock clock = engine::WallClock()) : clock_(std::move(clock)) {}

  // -- Listeners. Without a manager nothing happens.

  // Whether the service has brought its first fix, or couldn't be started; told after every start. Those who
  // come later hear at once how it stands.
  using InitializedEvent = engine::Event<GPSManager&, bool>;
  static InitializedEvent::Id AddListenerOfInitialized(InitializedEvent::Listener call);
  static void RemoveListenerOfInitialized(InitializedEvent::Id id) {
    Remove(&GPSManager::onInitialized_, id);
  }

  // Every accepted position with the whole seconds since the one before, or 0 seconds after a leap.
  using LocationEvent = engine::Event<GPSManager&, const GeoPoint&, int>;
  static LocationEvent::Id AddListenerOfUpdateLocationInformation(LocationEvent::Listener call) {
    return Add(&GPSManager::onUpdateLocationInformation_, std::move(call));
  }
  static void RemoveListenerOfUpdateLocationInformation(LocationEvent::Id id) {
    Remove(&GPSManager::onUpdateLocationInformation_, id);
  }

  // How the map turns so that it lies as the world does: by the compass, and as the device is held.
  using RotationEvent = engine::Event<GPSManager&, const glm::quat&>;
  static RotationEvent::Id AddListenerOfUpdateCompassInformation(RotationEvent::Listener call) {
    return Add(&GPSManager::onUpdateCompassInformation_, std::move(call));
  }
  static void RemoveListenerOfUpdateCompassInformation(RotationEvent::Id id) {
    Remove(&GPSManager::onUpdateCompassInformation_, id);
  }
  static RotationEvent::Id AddListenerOfUpdateGyroInformation(RotationEvent::Listener call) {
    return Add(&GPSManager::onUpdateGyroInformation_, std::move(call));
  }
  static void RemoveListenerOfUpdateGyroInformation(RotationEvent::Id id) {
    Remove(&GPSManager::onUpdateGyroInformation_, id);
  }

  // -- State
  bool takesFixes = false;

  bool isInitialized() const;  // the service runs
  // The last accepted position; none before the first fix.
  const std::optional<GeoPoint>& location() const { return location_; }
  std::int64_t time() const { return locationLastTimestamp_; }  // of that fix, Unix milliseconds
  // The newest position as the device tells it, tremble and all. Time 0 before the first one.
  const engine::Fix& seen() const { return seen_; }

  void SetPermission(bool granted);
  bool isPermissionGranted() const { return permission_ == Permission::Granted; }
  bool isPermissionDenied() const { return permission_ == Permission::Denied; }

  // Where the game is played. A position elsewhere counts as that place within.
  struct PlayingArea {
    std::function<bool(const GeoPoint&)> contains;
    GeoPoint within;
  };
  void SetPlayingArea(PlayingArea area);
  // The player is outside of that place.
  bool isAbroad() const { return playingArea_ && location_ == playingArea_->within; }

  // Whether positions count while the app isn't in front.
  void SetBackgroundActive(bool on) { backgroundActive_ = on; }
  // The device then also keeps positions by itself, up to a time or without end. Counts when the app next
  // loses the focus.
  void SetBackgroundEnabled(bool on, std::optional<DateTime> endTime);

  void OnUpdate() override;
  void OnFocus(bool focused) override;

 protected:
  void OnCreateSingleton() override;
  void OnDestroySingleton() override;

 private:
  template <class E>
  static typename E::Id Add(E GPSManager::* event, typename E::Listener call) {
    return instance() != nullptr ? (instance()->*event).Add(std::move(call)) : 0;
  }
  template <class E>
  static void Remove(E GPSManager::* event, typename E::Id id) {
    if (instance() != nullptr) (instance()->*event).Remove(id);
  }

  engine::Steps FollowService();
  void ReportInitialized(bool success);
  bool GoesByDevice() const;
  void UpdateLocationInformation();
  void UpdateRotations();
  GeoPoint WithinArea(const GeoPoint& location) const;

  std::optional<PlayingArea> playingArea_;
  InitializedEvent onInitialized_;
  LocationEvent onUpdateLocationInformation_;
  RotationEvent onUpdateCompassInformation_, onUpdateGyroInformation_;

  std::shared_ptr<engine::Location> service_;
  engine::Routine routine_;
  bool initialized_ = false;  // the first start has ended, well or not
  Permission permission_ = Permission::None;
  std::optional<GeoPoint> location_;
  engine::Fix seen_;
  engine::SteadyPlace steady_;
  std::int64_t locationLastTimestamp_ = 0;
  float compassRotationRaw_ = 3600;  // no real heading: the first one counts as new
  glm::quat attitudeRaw_{0, 0, 0, 0};

  engine::UnixClock clock_;
  bool backgroundEnabled_ = false, backgroundActive_ = true, isInFront_ = true;
  std::optional<DateTime> backgroundEndDateTime_;
};

}  // namespace framework
