#include "devtools/start/start.h"

#include "devtools/requests/request_keeper.h"
#include "devtools/start/pages.h"
#include "state/game/game.h"

namespace devtools {

void Start(engine::Renderer& renderer, state::Game& game, const field::Map& map) {
  LogKeeper::instance();
  RequestKeeper::Begin();
  engine::Object& walk = engine::Object::Create("MapWalk");
  walk.KeepAlive();
  const Tools tools{renderer,
                    game,
                    map,
                    CreateDebugMenu(),
                    CreateFrameDisplay(renderer),
                    CreateConsole(),
                    CreateMapView(map, game.tables),
                    walk.Add<MapWalk>(map)};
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
