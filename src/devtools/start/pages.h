/*
 * Gives the menu's page builders one common parameter, a bundle of references to the parts of the
 * game they control.
 */
#pragma once

#include "devtools/console/console.h"
#include "devtools/frames/frame_display.h"
#include "devtools/map_view/map_view.h"
#include "devtools/menu/debug_menu.h"
#include "devtools/walk/map_walk.h"

namespace field {
struct Map;
}
namespace state {
class Game;
}

// The pages of the menu, in their order.
namespace devtools {

// A copy refers to the same objects, so handlers and coroutines may keep one by value. The objects
// themselves must outlive those copies.
struct Tools {
  engine::Renderer& renderer;
  state::Game& game;
  const field::Map& map;
  DebugMenu& menu;
  FrameDisplay& frames;
  Console& console;
  MapView& mapView;
  MapWalk& mapWalk;
};

void AddGamePage(const Tools& tools);
void AddMapPage(const Tools& tools);
void AddPlacesPage(const Tools& tools);
void AddPlayerPage(const Tools& tools);
void AddViewerPage(const Tools& tools);
void AddSystemPages(const Tools& tools);
void AddExperimentsPage(const Tools& tools);
void AddRestartPage(const Tools& tools);

}  // namespace devtools
