#pragma once

#include <memory>

#include "engine/canvas/event_system.h"

namespace engine {

// Lets pointers hit the volumes that the main camera sees, nearest first and up to a distance of `reach`, as
// long as the returned handle exists. Canvases take hits before volumes; blocks and the ground come last.
[[nodiscard]] std::shared_ptr<void> AddVolumeCast(EventSystem& events, float reach);

}  // namespace engine
