#pragma once

#include <typeindex>
#include <vector>

namespace engine {
class Canvas;
class Object;
}  // namespace engine
namespace save {
class Settings;
}

namespace field {

struct Map;

// The layer for labels and other overlays of the map, which the sub camera draws over everything else.
inline constexpr int kOverlayLayer = 31;
// The layer for the marks under the player's fingers, which a separate camera draws.
inline constexpr int kTouchLayer = 30;

// Builds the map's cameras and adds them to `map`: the main and the sub camera, the rig with its gestures,
// and the backup.
void BuildFieldCamera(engine::Object& object, Map& map, const save::Settings& settings);

// Lets the map's sub camera draw a canvas, which is then visible as long as the map is. Call this once the
// map exists.
void DrawWithMap(engine::Canvas& canvas, const Map& map);

// Returns the order of updates for Engine::SetOrder. Gestures come first, so that they move the rig in the
// same frame.
std::vector<std::type_index> UpdateOrder();
// Returns the order of late updates. The game centre moves before the main camera, and both move before
// anything that reads their positions.
std::vector<std::type_index> LateUpdateOrder();

}  // namespace field
