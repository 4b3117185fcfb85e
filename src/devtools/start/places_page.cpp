/*
 * Fills the menu page that takes the player elsewhere: to a random place in Japan or to one of the
 * fixed locations. Both ways leap with the walk's guide, hand the camera to the player's figure
 * and close the menu. A random place may lie outside any block, so a coroutine follows there,
 * which waits for the blocks to load and then leaps once more.
 */
#include <spdlog/spdlog.h>

#include <glm/gtx/norm.hpp>

#include "devtools/start/locations.h"
#include "devtools/start/pages.h"
#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/loading/map_manager.h"
#include "field/player/character_object_controller.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "tiles/convert.h"

namespace devtools {

namespace {

void GoTo(const Tools& tools, const engine::GeoPoint& place) {
  tools.mapWalk.guide().GoTo(place, Guide::kLeap);
  if (auto* character = field::PlayerFigure(tools.map)) character->TakeCamera();
  tools.menu.Close();
}

// Moves the player from a street or a river into the nearest block, as soon as blocks are loaded.
engine::Steps StepIntoBlock(Tools tools) {
  constexpr int kMostSeconds = 15;
  constexpr float kReach = 300;
  // Checks once a second, up to 15 times, and waits before the first check. The city, the figure
  // and its position are fetched anew in each round, since they may change during the wait.
  for (int second = 0; second < kMostSeconds; ++second) {
    co_await engine::Seconds{1};
    auto* city = tools.map.city.get();
    const auto* character = field::PlayerFigure(tools.map);
    if (city == nullptr || character == nullptr) co_return;
    const glm::vec3 here = character->position();
    // Choosing before the surroundings are complete could miss a nearer block that is still
    // loading.
    if (!city->IsComplete(here, kReach)) continue;
    const auto& blocks = city->BlocksNear(here, kReach);
    // Squared distances give the same order as distances and need no roots.
    const auto nearest = std::ranges::min_element(
        blocks, {}, [&](const field::CityBlock* block) { return glm::distance2(block->position(), here); });
    if (nearest == blocks.end()) co_return;
    const glm::vec3 place = (*nearest)->GetRandomPosition((*nearest)->position());
    const auto& centre = tools.map.centre->centerLocation();
    // The guide takes geographic points, so the position in the world is converted back, relative
    // to the map's current centre.
    tools.mapWalk.guide().GoTo(tiles::Convert::WorldPositionToLocation(centre, place), Guide::kLeap);
    co_return;
  }
  spdlog::info("Nobody lives around here: there are no blocks");
}

}  // namespace

void AddPlacesPage(const Tools& tools) {
  Page& places = tools.menu.page("Places");
  places.AddButton("Any place in Japan", [tools] {
    const auto* map = tools.map.tiles.get();
    // Without a loaded map, or if no point is drawn, the press does nothing and the menu stays
    // open.
    const auto place = map != nullptr ? map->japan().Random() : std::nullopt;
    if (!place) return;
    GoTo(tools, *place);
    tools.menu.Run(StepIntoBlock(tools));
  });
  for (const Location& location : ReadLocations())
    places.AddButton(location.name, [tools, place = location.place] { GoTo(tools, place); });
}

}  // namespace devtools
