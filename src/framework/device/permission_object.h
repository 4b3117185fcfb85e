#pragma once

#include <functional>

#include "engine/scene/component.h"
#include "engine/services/device.h"

namespace framework {

// Asks the player for permission to use the camera or the location, and runs the callback for the answer in a
// later frame. Owned by the app manager; screens set the callbacks that they need.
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
