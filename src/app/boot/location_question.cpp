#include "app/boot/location_question.h"

#include "app/boot/app_manager.h"
#include "framework/location/gps_manager.h"
#include "framework/objects/call.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/message_box.h"

namespace app {

using ui::ClientText;
using ui::MessageBox;

void LocationQuestion::AskWhereDenied(const std::function<std::shared_ptr<void>()>& hold) {
  const bool isDenied = framework::GPSManager::instance()->isPermissionDenied();
  if (!isDenied) hasAsked_ = false;
  if (!isDenied || hasAsked_ || ui::Dialog::IsAnyOpen()) return;
  hasAsked_ = true;
  MessageBox::Show(ClientText("PERMISSIOIN_CAPTION_GPS"), ClientText("SYSTEM_DIALOG_ATTENTION"), nullptr,
                   framework::WhileAlive(*this, [this, busy = hold()](auto) {
                     MessageBox::ShowYesNo(
                         ClientText("SYSTEM_SETTING_ANDROID_GPS"), ClientText("SYSTEM_DIALOG_ATTENTION"),
                         [busy] { AppManager::instance()->permission().OpenApplicationDetailsSettings(); },
                         framework::WhileAlive(*this, [this] { hasAsked_ = false; }),
                         MessageBox::kPermission);
                   }));
}

// Allows the question again one second after the player's return: until then, the device may still report the
// old permission.
void LocationQuestion::OnPause(bool paused) {
  if (!paused) Run(framework::CallAfterSeconds(1, [this] { hasAsked_ = false; }));
}

}  // namespace app
