#include "app/boot/lost_position.h"

#include <utility>

#include "app/flow/sequence_manager.h"
#include "engine/scene/now.h"
#include "engine/services/services.h"
#include "framework/location/gps_manager.h"
#include "ui/logs/information_log_manager.h"

namespace app {

const char* LostPosition::ReasonId() {
  using enum engine::FixSource::Fault;
  const auto fault = engine::Services::Current().location->fault();
  return fault == NoGpsd       ? "TITLE_NO_GPSD"
         : fault == NoReceiver ? "TITLE_NO_RECEIVER"
                               : "TITLE_WAIT_FOR_POSITION";
}

void LostPosition::OnUpdate() {
  constexpr double kCalm = 3;  // seconds in which the location service may recover by itself
  auto* log = ui::InformationLogManager::instance();
  const auto* gps = framework::GPSManager::instance();
  const bool isMapOpen =
      log != nullptr && log->object().activeInHierarchy() && !SequenceManager::instance()->isChanging();
  if (!isMapOpen || gps == nullptr) return;
  const double now = engine::RealTime();
  const std::string reason = gps->isInitialized() || !gps->isPermissionGranted() ? "" : ReasonId();
  if (std::exchange(reason_, reason) != reason) reasonAt_ = now;
  if (told_ == reason || (!reason.empty() && now - reasonAt_ <= kCalm)) return;
  told_ = reason;
  if (reason.empty()) return log->AddPositionBack();
  log->AddLost(reason, [self = engine::Ref(*this), reason] { return self && self->told_ == reason; });
}

}  // namespace app
