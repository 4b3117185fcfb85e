#include "app/boot/full_disk.h"

#include <utility>

#include "app/boot/bootstrap.h"
#include "app/flow/sequence_manager.h"
#include "engine/scene/closing.h"
#include "engine/services/services.h"
#include "field/walk/kept_walk.h"
#include "field/world/map.h"
#include "network/request/outbox.h"
#include "save/player_save.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/network_error_window.h"
#include "ui/text/text_tag.h"

namespace app {

std::optional<std::string> FullDisk::Text() {
  const auto folder = engine::FullFolders::First();
  return folder ? std::optional(TextOf(*folder)) : std::nullopt;
}

std::string FullDisk::TextOf(const engine::FullFolder& folder) {
  constexpr std::uintmax_t kMegabyte = 1 << 20;
  return ui::TextTag::ReplaceValue(
      ui::ClientText(folder.missing > 0 ? "ERROR_DISK_FULL" : "ERROR_DISK_CLOSED"), folder.path.string(),
      std::to_string((folder.missing + kMegabyte - 1) / kMegabyte));
}

void FullDisk::OnCreate() {
  engine::Closing::isSafe = [this] { return IsAllWritten() || (AskToClose(), false); };
}

void FullDisk::OnDestroy() { engine::Closing::isSafe = nullptr; }

// Tells the player once that the disk is full, and saves the remaining data when there is space again. The
// loading screen shows its own message.
void FullDisk::OnUpdate() {
  const auto text = Text();
  if (std::exchange(isFull_, text.has_value()) && !text) {
    isTold_ = false;
    save_.Save();
    field::KeptWalk::WriteLeft();
  }
  if (!text || isTold_ || SequenceManager::instance()->sequenceName() == Loading::kName) return;
  isTold_ = true;
  ui::NetworkErrorWindow::ShowWithoutCode(*text, ui::NetworkErrorWindow::WindowType::OK, nullptr);
}

// Writes the unsaved data if the disk has space again, and returns whether everything is saved.
bool FullDisk::IsAllWritten() {
  if (isFull_) save_.Save();
  const auto& folders = engine::Services::Current().folders;
  const bool isWalkWritten = field::KeptWalk::WriteLeft() && (!map_.keptWalk || map_.keptWalk->isWritten());
  return isWalkWritten && network::Outbox::instance()->isWritten() &&
         !engine::FullFolders::Has(folders.settings) && !engine::FullFolders::Has(folders.data) &&
         !engine::FullFolders::Has(folders.state);
}

void FullDisk::AskToClose() {
  if (question_) return;
  auto look = ui::UrgentMessageBox::kWarning;
  look.textIdYes = "CLOSE_UNSAVED_YES";
  look.textIdNo = "SYSTEM_BUTTON_BACK";
  look.isFinal = true;
  look.onBeginOpen = [this, opens = look.onBeginOpen](ui::AnyMessageBox& box) {
    opens(box);
    question_ = box;
  };
  const auto why = Text();
  ui::UrgentMessageBox::ShowYesNo(
      ui::ClientText("CLOSE_UNSAVED_MESSAGE") + (why ? "\n\n" + *why : ""),
      ui::ClientText("CLOSE_UNSAVED_TITLE"), [] { engine::Engine::Current().Quit(); },
      [this] { question_ = nullptr; }, look);
}

}  // namespace app
