#pragma once

#include <memory>

#include "engine/canvas/event_system.h"

namespace engine {

// Lets pointers reach the volumes that the main camera sees, nearest first and no farther away than `reach`,
// as long as the handle lives. They come after every canvas, and before blocks and the ground.
[[nodiscard]] std::shared_ptr<void> AddVolumeCast(EventSystem& events, float reach);

}  // namespace engine
