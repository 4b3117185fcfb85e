/*
 * Passes a permission question to the device service and maps the answer to one of the public
 * callbacks. Find runs only once the answer arrives, so a callback set in the meantime still
 * counts.
 */
#include "framework/device/permission_object.h"

#include "engine/services/services.h"
#include "framework/objects/call.h"

namespace framework {

using engine::Permission;
using engine::PermissionAnswer;

void PermissionObject::Check(Permission permission) {
  // WhileAlive guards the captured `this`, since the answer may come after the object is gone.
  engine::Services::Current().device->CheckPermission(
      permission, WhileAlive(*this, [this, permission](PermissionAnswer answer) {
        if (const Callback* callback = Find(permission, answer)) Call(*callback);
      }));
}

const PermissionObject::Callback* PermissionObject::Find(Permission permission,
                                                         PermissionAnswer answer) const {
  const bool isCamera = permission == Permission::Camera;
  switch (answer) {
    case PermissionAnswer::Granted:
      return isCamera ? &onCameraPermissionGranted : &onLocationPermissionGranted;
    case PermissionAnswer::Restricted:
      return isCamera ? &onCameraPermissionRestricted : &onLocationPermissionRestricted;
    case PermissionAnswer::Denied:
      return isCamera ? &onCameraPermissionDenied : &onLocationPermissionDenied;
    case PermissionAnswer::Reduced:
      // A reduced camera permission has no callback; null makes Check ignore the answer.
      return isCamera ? nullptr : &onLocationPermissionReduced;
  }
  return nullptr;
}

void PermissionObject::OpenApplicationDetailsSettings() {
  engine::Services::Current().device->OpenSettings();
}

}  // namespace framework
