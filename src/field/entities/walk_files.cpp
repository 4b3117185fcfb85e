#include "field/entities/walk_files.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <optional>
#include <utility>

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
using engine::RecordedWalk;

namespace {

void Refuse(const char* textId, const std::filesystem::path& file) {
  ui::MessageBox::Show(ui::TextTag::ReplaceValue(ui::ClientText(textId), file.filename().string()),
                       ui::ClientText("SYSTEM_DIALOG_INFORMATION"));
}

// The outline of Japan has ten thousand corners: it is asked once for each few hundred metres.
void EraseAbroad(std::vector<Fix>& walk, const tiles::Boundary& japan) {
  constexpr double kNear = 300;  // metres
  std::optional<engine::GeoPoint> last;
  bool isAbroad = false;
  std::erase_if(walk, [&](const Fix& fix) {
    if (last && glm::length(engine::Way(*last, fix.place)) < kNear) return isAbroad;
    last = fix.place;
    return isAbroad = !japan.Contains(fix.place);
  });
}

}  // namespace

void WalkFiles::OnUpdate() {
  if (!CityBlockManager::isGameOn() || !m_Map.centre->playerLocation()) return;
  for (const auto& file : std::exchange(engine::Services::Current().openedFiles, {})) {
    framework::Background::Run(
        [path = file.path] { return RecordedWalk::Load(path); },
        framework::WhileAlive(*this, [this, file](const RecordedWalk& walk) { Take(file, walk); }));
  }
}

void WalkFiles::Take(const engine::Services::OpenedFile& file, RecordedWalk walk) {
  if (walk.flaw == RecordedWalk::Flaw::NoTrack) return Refuse("WALK_FILE_NO_TRACK", file.path);
  if (walk.flaw == RecordedWalk::Flaw::NoTimes) return Refuse("WALK_FILE_NO_TIMES", file.path);
  const std::int64_t now = framework::TimeManager::instance()->GetUnixTimeMillisecond();
  std::erase_if(walk.fixes, [now](const Fix& fix) { return fix.time > now; });
  if (walk.fixes.empty()) return Refuse("WALK_FILE_FUTURE", file.path);
  if (file.start) engine::Track::Lay(walk.fixes, *file.start);
  EraseAbroad(walk.fixes, m_Map.tiles->japan());
  if (walk.fixes.empty()) return Refuse("WALK_FILE_ABROAD", file.path);

  std::vector<engine::StoredFix> fixes;
  for (const Fix& fix : walk.fixes) fixes.push_back({fix.time, fix.place, false});
  m_Map.backgroundVisits->Add(fixes);
  if (auto* log = ui::InformationLogManager::instance()) log->AddWalkTaken();
}

}  // namespace field
