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

// Labels and other overlays of the field lie in this layer, which the sub camera draws over all else.
inline constexpr int kOverlayLayer = 31;
// The marks of the player's fingers, seen by a camera of their own.
inline constexpr int kTouchLayer = 30;

// Builds the field's cameras, and puts them into the map: the main and the sub camera, the rig with its
// gestures, and the backup.
void BuildFieldCamera(engine::Object& object, Map& map, const save::Settings& settings);

// For a canvas on the screen that belongs to the map, once that is there: it is seen as long as the map is.
void DrawWithMap(engine::Canvas& canvas, const Map& map);

// Who goes first, for Engine::SetOrder. The fingers of a frame move the rig in the same frame.
std::vector<std::type_index> UpdateOrder();
// The game centre moves before the main camera does, and both before anything that reads where that is.
std::vector<std::type_index> LateUpdateOrder();

}  // namespace field
