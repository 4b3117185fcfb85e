#include <spdlog/spdlog.h>

#include "app/flow/sequence_manager.h"
#include "app/flow/sequence_setting.h"
#include "devtools/start/pages.h"
#include "devtools/viewers/viewers.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/world/map.h"
#include "screens/destinations/boxes.h"
#include "screens/destinations/rallies.h"
#include "screens/destinations/spot_detail.h"
#include "screens/destinations/start.h"
#include "screens/rallies/rally_list.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/found_boxes.h"

namespace devtools {

using app::SequenceManager;

namespace {

bool IsViewer(const std::string& screen) {
  return app::SequenceSettingOf(screen).group == app::FadeGroup::Viewer;
}

// Opens a viewer. Back leads to the game, even after several viewers in a row.
void Open(const SequenceManager::Destination& screen) {
  SequenceManager& flow = *SequenceManager::instance();
  flow.RequestChange(screen, !IsViewer(flow.sequenceName()), false);
}

// Opens a screen, with sample data if it needs some.
void OpenWithData(const std::string& screen, const Tools& tools) {
  using namespace screens;
  if (screen == SpotDetail::kName) {
    SpotDetail any;
    tools.map.spotObjects->live().ForEach([&](const std::string& id, const auto&) {
      const auto* spot = tools.map.spots->GetSpotWork(id);
      if (spot != nullptr && spot->IsObjectVisible()) any.spot = id;
    });
    Open(any);
  } else if (screen == StampRallySpots::kName) {
    FetchRallies(tools.game.tables, [](const auto& rallies) {
      if (!rallies.empty()) Open(StampRallySpots{.rally = rallies.front()});
    });
  } else if (screen == Title::kName) {
    Open(Title{.isValidPlayer = true});
  } else if (screen == TreasureBoxOpening::kName) {
    tools.game.work.boxes().Add(
        {{"sample", {.items = {{.id = 500001000, .count = 2}}, .freeWalkStoneCount = 3}}});
    tools.game.work.announces().TakeAll<state::CriterionBoxRewardAnnounce>();  // or the map opens it as well
    Open(TreasureBoxOpening());
  } else if (screen == GachaBoxOpening::kName) {
    Open(GachaBoxOpening{.place = {{.name = "Tokyo|Adachi|Takenotsuka", .iconId = 16}}});
  } else {
    Open(SequenceManager::Destination(screen));
  }
}

}  // namespace

void AddViewerPage(const Tools& tools) {
  AddActionViewer(tools.game, tools.map);
  AddEffectViewer(tools.game, tools.map);
  AddModelViewer(tools.game, tools.map);
  AddPictureViewer(tools.game, tools.map);
  AddSoundTest(tools.game, tools.map);
  AddTableViewer(tools.game, tools.map);
  AddRequestViewer(tools.game, tools.map);
  for (const auto& [name, setting] : app::AllSequences()) {
    tools.menu.page(IsViewer(name) ? "Viewers" : "Screens").AddButton(name, [tools, name = name] {
      const bool isReady =
          IsViewer(name) ? tools.game.tables.ready() : tools.game.work.playerWork() != nullptr;
      if (!isReady) return spdlog::warn("{} comes later in the game", name);  // the open menu shows this
      OpenWithData(name, tools);
      tools.menu.Close();
    });
  }
}

}  // namespace devtools
