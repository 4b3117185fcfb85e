#include "field/entities/walk_files.h"

#include <algorithm>
#include <utility>

#include "engine/services/fixes.h"
#include "engine/services/services.h"
#include "field/city/background_visits.h"
#include "field/city/city_block_manager.h"
#include "field/loading/map_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/clock/time_manager.h"
#include "framework/objects/background.h"
#include "framework/objects/call.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/logs/information_log_manager.h"
#include "ui/text/text_tag.h"

namespace field {

using engine::Fix;
using engine::OpenedFile;
using engine::RecordedWalk;
using framework::TimeManager;

namespace {

void Refuse(const char* textId, const OpenedFile& file) {
  ui::MessageBox::Show(
      ui::TextTag::ReplaceValue(ui::ClientText(textId), ui::TextTag::Literal(file.path.filename().string())),
      ui::ClientText("SYSTEM_DIALOG_INFORMATION"));
}

// Without a zone, some devices write the time that their own clock shows. Taken for a universal one, the walk
// ends after it was saved: by then, not by now, so that the same file always tells the same times.
void ReadLocalTimes(RecordedWalk& walk, std::int64_t now) {
  constexpr std::int64_t kToUniversal = TimeManager::DateToUnixTime({}) * 1000;
  constexpr std::int64_t kApart = 300'000;  // milliseconds, of two clocks
  if (!walk.isWithoutZone || walk.fixes.back().time <= std::min(now, walk.writtenAt) + kApart) return;
  for (Fix& fix : walk.fixes) fix.time += kToUniversal;
}

}  // namespace

// Who has named a file at the start hears of it on the map.
void WalkFiles::OnStart() { m_Waiting = engine::Services::Current().openedFiles.waiting(); }

bool WalkFiles::IsMapOpen() const {
  return CityBlockManager::isGameOn() && m_Map.centre->playerLocation() &&
         m_Map.backgroundVisits->mode() != BackgroundVisits::BackgroundMode::Title;
}

void WalkFiles::OnUpdate() {
  auto& files = engine::Services::Current().openedFiles;
  const bool isOpen = IsMapOpen();
  const auto before = std::exchange(m_Waiting, files.waiting());
  for (const OpenedFile& file : m_Waiting) {
    if (isOpen) {
      files.Take(file);
    } else if (std::ranges::find(before, file) != before.end()) {
      continue;
    }
    framework::Background::Run([path = file.path] { return RecordedWalk::Load(path); },
                               framework::WhileAlive(*this, [=, this](const RecordedWalk& walk) {
                                 isOpen ? Take(file, walk) : Answer(file, walk);
                               }));
  }
}

const char* WalkFiles::FindFlaw(const OpenedFile& file, RecordedWalk& walk) const {
  using enum RecordedWalk::Flaw;
  if (walk.flaw == NoFile) return "WALK_FILE_MISSING";
  if (walk.flaw == NoTrack) return "WALK_FILE_NO_TRACK";
  if (walk.flaw == NoTimes) return "WALK_FILE_NO_TIMES";
  const std::int64_t now = TimeManager::instance()->GetUnixTimeMillisecond();
  ReadLocalTimes(walk, now);
  std::erase_if(walk.fixes, [now](const Fix& fix) { return fix.time > now; });
  if (walk.fixes.empty()) return "WALK_FILE_FUTURE";
  if (file.start) engine::Laid::Lay(walk.fixes, *file.start);
  std::erase_if(walk.fixes, [this](const Fix& fix) { return !m_Map.tiles->japan().Reaches(fix.place); });
  return walk.fixes.empty() ? "WALK_FILE_ABROAD" : nullptr;
}

void WalkFiles::Take(const OpenedFile& file, RecordedWalk walk) {
  if (const char* flaw = FindFlaw(file, walk)) return Refuse(flaw, file);
  std::vector<engine::StoredFix> fixes;
  for (const Fix& fix : walk.fixes) fixes.push_back({fix.time, fix.place, false});
  m_Map.backgroundVisits->Add(fixes);
  if (auto* log = ui::InformationLogManager::instance()) log->AddWalkTaken();
}

// One window for all that come together.
void WalkFiles::Answer(const OpenedFile& file, RecordedWalk walk) {
  auto& files = engine::Services::Current().openedFiles;
  if (std::ranges::find(files.waiting(), file) == files.waiting().end()) return;  // the map has it by now
  if (const char* flaw = FindFlaw(file, walk)) {
    files.Take(file);
    return Refuse(flaw, file);
  }
  if (std::exchange(m_IsAnswering, true)) return;
  ui::MessageBox::Show(ui::ClientText("WALK_FILE_WAITS"), ui::ClientText("SYSTEM_DIALOG_INFORMATION"),
                       nullptr, framework::WhileAlive(*this, [this](auto) { m_IsAnswering = false; }));
}

}  // namespace field
