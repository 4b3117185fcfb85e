#include "app/boot/location_question.h"

#include "app/boot/app_manager.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"

namespace app {

using ui::ClientText;
using ui::MessageBox;

void AskForLocation(std::shared_ptr<void> busy) {
  MessageBox::Show(ClientText("PERMISSIOIN_CAPTION_GPS"), ClientText("SYSTEM_DIALOG_ATTENTION"), nullptr,
                   [busy = std::move(busy)](auto) {
                     MessageBox::ShowYesNo(
                         ClientText("SYSTEM_SETTING_ANDROID_GPS"), ClientText("SYSTEM_DIALOG_ATTENTION"),
                         [busy] { AppManager::instance()->permission().OpenApplicationDetailsSettings(); },
                         nullptr, MessageBox::PERMISSION_PARAMETER);
                   });
}

}  // namespace app
