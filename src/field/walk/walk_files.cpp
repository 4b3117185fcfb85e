#include "field/walk/walk_files.h"

#include <algorithm>
#include <utility>

#include "engine/services/fixes.h"
#include "engine/services/services.h"
#include "field/city/city_block_manager.h"
#include "field/walk/kept_walk.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/clock/time_manager.h"
#include "framework/objects/background.h"
#include "framework/objects/call.h"
#include "save/account.h"
#include "save/player_save.h"
#include "save/progress.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/circle.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/text/text_tag.h"

namespace field {

using engine::Fix;
using engine::OpenedFile;
using engine::RecordedWalk;
using framework::TimeManager;

namespace {

bool Has(const std::vector<OpenedFile>& files, const OpenedFile& file) {
  return std::ranges::find(files, file) != files.end();
}

void Refuse(const char* textId, const OpenedFile& file) {
  ui::MessageBox::Show(
      ui::TextTag::ReplaceValue(ui::ClientText(textId), ui::TextTag::Literal(file.path.filename().string())),
      ui::ClientText("SYSTEM_DIALOG_INFORMATION"));
}

// Times without a time zone are read as Japanese time, because the game is played there. Nothing but the file
// itself may influence this; otherwise a copy of the file would count as another walk.
constexpr std::chrono::seconds kJapan(-TimeManager::DateToUnixTime({}));

constexpr std::int32_t kInvitation = 19;  // the message on the map that asks for such files

}  // namespace

void WalkFiles::OnStart() { first_ = engine::Services::Current().openedFiles.waiting(); }

bool WalkFiles::IsMapOpen() const {
  return CityBlockManager::isGameOn() && map_.centre->playerLocation() && map_.keptWalk->enabled();
}

void WalkFiles::OnUpdate() {
  const bool isOpen = IsMapOpen();
  if (isOpen && map_.keptWalk->isWritten())
    for (const OpenedFile& file : std::exchange(taken_, {})) Strike(file);
  const Files before = std::exchange(waiting_, engine::Services::Current().openedFiles.waiting());
  for (const OpenedFile& file : waiting_) {
    if (Has(isOpen ? begun_ : before, file)) continue;
    if (isOpen) begun_.push_back(file);
    framework::Background::Run([path = file.path] { return RecordedWalk::Load(path, kJapan); },
                               framework::WhileAlive(*this, [=, this](const RecordedWalk& walk) {
                                 if (isOpen) return Take(file, walk);
                                 Answer(file, walk);
                               }));
  }
}

void WalkFiles::Strike(const OpenedFile& file) {
  engine::Services::Current().openedFiles.Take(file);
  std::erase(begun_, file);
}

const char* WalkFiles::FindFlaw(RecordedWalk& walk) {
  using enum RecordedWalk::Flaw;
  if (walk.flaw == NoFile) return "WALK_FILE_MISSING";
  if (walk.flaw == NoTrack) return "WALK_FILE_NO_TRACK";
  if (walk.flaw == NoTimes) return "WALK_FILE_NO_TIMES";
  // The game's clock stands still while the device sleeps, so the time of the last position counts if it is
  // later.
  const std::int64_t now = std::max(TimeManager::instance()->GetUnixTimeMillisecond(),
                                    engine::Services::Current().location->GetData().time);
  std::erase_if(walk.fixes, [now](const Fix& fix) { return fix.time > now; });
  return walk.fixes.empty() ? "WALK_FILE_FUTURE" : nullptr;
}

void WalkFiles::Take(const OpenedFile& file, RecordedWalk walk) {
  if (const char* flaw = FindFlaw(walk)) {
    Strike(file);
    return Refuse(flaw, file);
  }
  engine::Location& location = *engine::Services::Current().location;
  engine::Abroad::Walk way{location.place(), file.start};
  KeptWalk::Points points;
  for (Fix& fix : walk.fixes) {
    location.abroad().Lay(fix, way);
    points.push_back({fix.place.longitude, fix.place.latitude, static_cast<std::uint64_t>(fix.time),
                      game_.work.circle().GetRadiusByUnixTime(fix.time / 1000), false});
  }
  map_.keptWalk->Add(points);
  game_.save.progress.SetMessageHistory(kInvitation);  // the player needs none any more
  taken_.push_back(file);
}

// Lets the map open where the walk has ended. Tells the player that the file has to wait for that, or why its
// walk can't count. Several waiting files share one window. Files that were passed to the game at its start
// need no message, because the player sees their result on the map.
void WalkFiles::Answer(const OpenedFile& file, RecordedWalk walk) {
  if (!Has(engine::Services::Current().openedFiles.waiting(), file) || Has(begun_, file)) return;
  const char* flaw = FindFlaw(walk);
  if (flaw == nullptr)
    engine::Services::Current().location->GoOnFrom(walk.fixes.back().place, walk.fixes.back().time,
                                                   game_.save.account.playerId.empty());
  if (Has(first_, file)) return;
  if (flaw != nullptr) {
    Strike(file);
    return Refuse(flaw, file);
  }
  if (std::exchange(isAnswering_, true)) return;
  ui::MessageBox::Show(ui::ClientText("WALK_FILE_WAITS"), ui::ClientText("SYSTEM_DIALOG_INFORMATION"),
                       nullptr, framework::WhileAlive(*this, [this](auto) { isAnswering_ = false; }));
}

}  // namespace field
