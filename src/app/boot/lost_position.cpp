#include "app/boot/lost_position.h"

#include <utility>

#include "engine/scene/now.h"
#include "framework/location/gps_manager.h"
#include "ui/logs/information_log_manager.h"

namespace app {

void LostPosition::OnUpdate() {
  constexpr double kCalm = 3;  // seconds: the service may only start again
  auto* log = ui::InformationLogManager::instance();
  const auto* gps = framework::GPSManager::instance();
  if (log == nullptr || !log->object().activeInHierarchy() || gps == nullptr) return;
  const double now = engine::RealTime();
  if (gps->isInitialized() || !gps->isPermissionGranted()) m_KnownAt = now;
  const bool isLost = now - m_KnownAt > kCalm;
  if (std::exchange(m_IsTold, isLost) != isLost) isLost ? log->AddPositionLost() : log->AddPositionBack();
}

}  // namespace app
