#pragma once

#include <memory>

#include "engine/canvas/event_system.h"
#include "engine/input/input.h"

namespace engine {

// Passes fingers, mouse and keys to the canvases at the beginning of each frame, as long as the returned
// handle exists.
[[nodiscard]] std::shared_ptr<void> PassOn(Input& input, EventSystem& events);

}  // namespace engine
