#include "field/camera/main_camera.h"

#include "framework/location/gps_manager.h"
#include "framework/objects/call.h"

namespace field {

void MainCamera::OnCreate() {
  m_MainCamera = object().Get<engine::Camera>();
  m_CullingMaskDefault = m_MainCamera->cullingMask;
}

void MainCamera::SetMode(Mode mode, bool on) {
  m_Mode = on ? m_Mode | mode : m_Mode & ~mode;
  const bool alone = IsMode(PlayerCreation);
  m_MainCamera->cullingMask = alone ? 1u << kFigureLayer : m_CullingMaskDefault;
  if (auto* gps = framework::GPSManager::instance()) gps->gpsUpdateEnable = !alone;
}

void MainCamera::OnLateUpdate() {
  const LateUpdate call = m_OnLateUpdate;  // may replace itself
  framework::Call(call, *this);
}

}  // namespace field
