#pragma once

#include <cstdlib>

#include "engine/render/renderer.h"
#include "engine/render/window.h"

namespace engine {

// An invisible window, drawn by OpenGL without a display.
struct Offscreen {
  explicit Offscreen(glm::ivec2 size) : window("test", size) {}

  const int chosen = setenv("SDL_VIDEODRIVER", "offscreen", 1);  // must be set before the window is created
  Window window;
  std::unique_ptr<Renderer> renderer = MakeGlRenderer();
};

}  // namespace engine
