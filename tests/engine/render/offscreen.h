#pragma once

#include <cstdlib>

#include "engine/render/renderer.h"
#include "engine/render/window.h"

namespace engine {

// A window drawn by the machine's OpenGL, without a display.
struct Offscreen {
  explicit Offscreen(glm::ivec2 size) : window("test", size) {}

  const int chosen = setenv("SDL_VIDEODRIVER", "offscreen", 1);  // before the window asks for it
  Window window;
  std::unique_ptr<Renderer> renderer = MakeGlRenderer();
};

}  // namespace engine
