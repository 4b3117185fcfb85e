#include "devtools/start/start.h"

#include "devtools/walk/map_walk.h"

namespace App::DevTools {

void Start() {
  engine::Object& tools = engine::Object::Create("DevTools");
  tools.KeepAlive();
  tools.Add<MapWalk>();
}

}  // namespace App::DevTools
