#pragma once

#include <functional>

#include "engine/scene/component.h"
#include "engine/services/device.h"

namespace framework {

// Asks the player to allow the camera and the location, and passes the answer on in a later frame. Owned by
// the app manager; screens fill the callbacks that they wait for.
class PermissionObject : public engine::Component {
 public:
  using Callback = std::function<void()>;
  Callback onCameraPermissionGranted, onCameraPermissionRestricted, onCameraPermissionDenied;
  Callback onLocationPermissionGranted, onLocationPermissionRestricted, onLocationPermissionDenied,
      onLocationPermissionReduced;

  void CheckPermission_CAMERA() { Check(engine::Permission::Camera); }
  void CheckPermission_LOCATION() { Check(engine::Permission::Location); }
  void OpenApplicationDetailsSettings();

 private:
  void Check(engine::Permission permission);
  const Callback* Find(engine::Permission permission, engine::PermissionAnswer answer) const;
};

}  // namespace framework
