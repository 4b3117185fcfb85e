#include "screens/home/box_arrival.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "field/boxes/treasure_box_effect_manager.h"
#include "field/camera/camera_controller.h"
#include "field/entities/things/treasure_box_object_manager.h"
#include "field/look/box_models.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/found_boxes.h"

namespace screens {

namespace {

using state::FoundBox;

// Whether the player gets nothing from a box, because there was no room for its items.
bool BringsNothing(const FoundBox& box) {
  return box.reward.freeWalkStoneCount == 0 && std::ranges::all_of(box.reward.items, [](const auto& item) {
           return item.presentBox || item.destroyedCount >= item.count;
         });
}

}  // namespace

bool BringBoxes(const field::Map& map, const state::Game& game) {
  // Places of the boxes around the character: distances to its right and behind it, as the camera sees it.
  // Further boxes aren't shown.
  constexpr glm::vec2 kPlaces[] = {{9, 0}, {-9, 0}, {6, 9}, {-6, 9}, {0, -9}};
  auto* treasures = map.boxEffects.get();
  const auto* models = map.boxObjects.get();
  const auto* player = field::PlayerFigure(map);
  const auto* rig = map.rig.get();
  if (treasures == nullptr || player == nullptr || !rig->target().isLookAtMode() ||
      models->displayMode() != field::DisplayMode::Display3D)
    return false;
  const glm::vec3 eye = rig->viewpoint().position(), right = rig->viewpoint().right(),
                  back = glm::cross(right, glm::vec3(0, 1, 0));
  const auto& boxes = game.work.boxes().unseen();
  for (std::size_t i = 0; i < std::min(boxes.size(), std::size(kPlaces)); ++i) {
    const glm::vec3 place = player->position() + right * kPlaces[i].x + back * kPlaces[i].y;
    if (BringsNothing(boxes[i]))
      treasures->PutNonEffective(place, eye);
    else
      treasures->Put("found " + boxes[i].blockId, field::kWrappedBox, place, eye);
  }
  return true;
}

}  // namespace screens
