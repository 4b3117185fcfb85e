#pragma once

#include <cstdlib>

#include "engine/render/window.h"

// Opens an invisible window of 540 × 960 pixels. Leaves Ctrl+C to the system, because the benches don't read
// the events of their window.
inline engine::Window OpenBenchWindow() {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  setenv("SDL_NO_SIGNAL_HANDLERS", "1", 0);
  return {"bench", {540, 960}};
}
