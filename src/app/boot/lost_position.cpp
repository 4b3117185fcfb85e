#include "app/boot/lost_position.h"

#include <utility>

#include "app/flow/sequence_manager.h"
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
  const auto* log = ui::InformationLogManager::instance();
  const bool isMapOpen =
      log != nullptr && log->object().activeInHierarchy() && !SequenceManager::instance()->isChanging();
  if (!isMapOpen || framework::GPSManager::instance() == nullptr) return;
  TellOfOutage();
  AskAbroad();
}

void LostPosition::TellOfOutage() {
  constexpr double kCalm = 3;  // seconds: the service may only start again
  auto* log = ui::InformationLogManager::instance();
  const auto* gps = framework::GPSManager::instance();
  const double now = engine::RealTime();
  const std::string reason = gps->isInitialized() || !gps->isPermissionGranted() ? "" : ReasonId();
  if (std::exchange(reason_, reason) != reason) reasonAt_ = now;
  if (told_ == reason || (!reason.empty() && now - reasonAt_ <= kCalm)) return;
  told_ = reason;
  if (reason.empty()) return log->AddPositionBack();
  log->AddPositionLost(reason, [self = engine::Ref(*this), reason] { return self && self->told_ == reason; });
}

void LostPosition::AskAbroad() {
  engine::Location& location = *engine::Services::Current().location;
  engine::Abroad& abroad = location.abroad();
  const engine::Fix& here = location.GetData();
  if (here.time == 0 || !abroad.IsOutside(here.place)) return;
  if (abroad.isKnown() || abroad.isRefused || ui::Dialog::IsAnyOpen()) return;
  ui::MessageBox::ShowYesNo(
      ui::ClientText("LOCATION_ABROAD"), ui::ClientText("SYSTEM_DIALOG_INFORMATION"),
      [&location] { location.WalkOnFrom(location.FindStart()); }, [&abroad] { abroad.isRefused = true; });
}

}  // namespace app
