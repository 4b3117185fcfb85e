#include "devtools/start/start.h"

#include "devtools/start/pages.h"

namespace App::DevTools {

void Start(engine::Renderer& renderer) {
  LogKeeper::instance();
  engine::Object& walk = engine::Object::Create("MapWalk");
  walk.KeepAlive();
  const Tools tools{renderer,        CreateDebugMenu(), CreateFrameDisplay(renderer),
                    CreateConsole(), CreateMapView(),   walk.Add<MapWalk>()};
  AddGamePage(tools);
  AddMapPages(tools);
  AddPlayerPage(tools);
  AddServerPage(tools);
  AddSystemPages(tools);
}

}  // namespace App::DevTools
