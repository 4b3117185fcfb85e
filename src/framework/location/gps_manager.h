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

// Decides which of the device's positions count for the game, and passes them to its listeners. One object of
// the first scene owns it. With the player's permission, it starts the location service, and restarts it
// whenever the service fails or stops.
class GPSManager : public SingletonBehaviour<GPSManager> {
 public:
  enum class Permission { None, Granted, Denied };
  using GeoPoint = engine::GeoPoint;

  explicit GPSManager(engine::UnixClock clock = engine::WallClock()) : clock_(std::move(clock)) {}

  // -- Listeners. Without a manager, these functions do nothing.

  // Raised after every start of the location service: with true at the first fix, or with false if the
  // service couldn't start. A listener that is added later is called immediately with the current state.
  using InitializedEvent = engine::Event<GPSManager&, bool>;
  static InitializedEvent::Id AddListenerOfInitialized(InitializedEvent::Listener call);
  static void RemoveListenerOfInitialized(InitializedEvent::Id id) {
    Remove(&GPSManager::onInitialized_, id);
  }

  // Raised for every accepted position, with the whole seconds since the previous one, or 0 seconds after a
  // leap.
  using LocationEvent = engine::Event<GPSManager&, const GeoPoint&, int>;
  static LocationEvent::Id AddListenerOfUpdateLocationInformation(LocationEvent::Listener call) {
    return Add(&GPSManager::onUpdateLocationInformation_, std::move(call));
  }
  static void RemoveListenerOfUpdateLocationInformation(LocationEvent::Id id) {
    Remove(&GPSManager::onUpdateLocationInformation_, id);
  }

  // Raised with the rotation that aligns the map with the real world: by the compass alone, or also by how
  // the device is held.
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

  bool isInitialized() const;  // whether the location service is running
  // The last accepted position; none before the first fix.
  const std::optional<GeoPoint>& location() const { return location_; }
  // The time of the last accepted position, in Unix milliseconds.
  std::int64_t time() const { return locationLastTimestamp_; }
  // The newest position as the device reports it, without any smoothing. Its time is 0 before the first one.
  const engine::Fix& seen() const { return seen_; }

  void SetPermission(bool granted);
  bool isPermissionGranted() const { return permission_ == Permission::Granted; }
  bool isPermissionDenied() const { return permission_ == Permission::Denied; }

  // The area in which the game can be played. A position outside of it is replaced by `within`.
  struct PlayingArea {
    std::function<bool(const GeoPoint&)> contains;
    GeoPoint within;
  };
  void SetPlayingArea(PlayingArea area);
  // Whether the player is outside of the playing area.
  bool isAbroad() const { return playingArea_ && location_ == playingArea_->within; }

  // Sets whether positions count while the app is in the background.
  void SetBackgroundActive(bool on) { backgroundActive_ = on; }
  // Lets the device record positions by itself while the app is in the background, until `endTime` or without
  // end. Takes effect when the app next loses the focus.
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
  bool initialized_ = false;  // the location service has started once, or failed to start
  Permission permission_ = Permission::None;
  std::optional<GeoPoint> location_;
  engine::Fix seen_;
  std::int64_t locationLastTimestamp_ = 0;
  float compassRotationRaw_ = 3600;  // impossible heading, so that the first real one counts as new
  glm::quat attitudeRaw_{0, 0, 0, 0};

  engine::UnixClock clock_;
  bool backgroundEnabled_ = false, backgroundActive_ = true, isInFront_ = true;
  std::optional<DateTime> backgroundEndDateTime_;
};

}  // namespace framework
