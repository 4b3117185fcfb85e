#include "devtools/start/start.h"

#include "devtools/requests/request_keeper.h"
#include "devtools/start/pages.h"
#include "state/game/game.h"

namespace devtools {

void Start(engine::Renderer& renderer, state::Game& game, const field::Map& map, bool withMenu) {
  engine::Object& walk = engine::Object::Create("MapWalk");
  walk.KeepAlive();
  MapWalk& mapWalk = walk.Add<MapWalk>(map);
  if (!withMenu) return;
  LogKeeper::instance();
  RequestKeeper::Begin();
  const Tools tools{renderer,
                    game,
                    map,
                    CreateDebugMenu(),
                    CreateFrameDisplay(renderer),
                    CreateConsole(),
                    CreateMapView(map, game.tables),
                    mapWalk};
  AddGamePage(tools);
  AddMapPage(tools);
  AddPlacesPage(tools);
  AddPlayerPage(tools);
  AddViewerPage(tools);
  AddSystemPages(tools);
  AddExperimentsPage(tools);
  AddRestartPage(tools);
}

}  // namespace devtools
