#include "app/boot/lost_position.h"

#include <utility>

#include "engine/scene/now.h"
#include "engine/services/services.h"
#include "framework/location/gps_manager.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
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
  constexpr double kCalm = 3;  // seconds: the service may only start again
  auto* log = ui::InformationLogManager::instance();
  const auto* gps = framework::GPSManager::instance();
  if (log == nullptr || !log->object().activeInHierarchy() || gps == nullptr) return;
  const double now = engine::RealTime();
  const std::string reason = gps->isInitialized() || !gps->isPermissionGranted() ? "" : ReasonId();
  if (std::exchange(reason_, reason) != reason) reasonAt_ = now;
  if (told_ != reason && (reason.empty() || now - reasonAt_ > kCalm)) {
    told_ = reason;
    if (reason.empty()) {
      log->AddPositionBack();
    } else {
      log->AddPositionLost(reason,
                           [self = engine::Ref(*this), reason] { return self && self->told_ == reason; });
    }
  }
  const bool isAbroad = gps->isAbroad();
  if (!std::exchange(isAbroad_, isAbroad) && isAbroad)
    AskWhere(engine::Services::Current().location->GetData());
}

void LostPosition::AskWhere(engine::Fix here) {
  ui::MessageBox::ShowYesNo(
      ui::ClientText("LOCATION_ABROAD"), ui::ClientText("SYSTEM_DIALOG_INFORMATION"),
      [here]() mutable {
        const auto& services = engine::Services::Current();
        const auto last = engine::Location::LastPlace(services.folders.state);
        const bool isWithin = last && !services.location->isOutside(*last);
        services.location->Lay(here, isWithin ? *last : engine::kHomeTown);
      },
      nullptr);
}

}  // namespace app
