#pragma once

#include "engine/render/scene_drawer.h"
#include "tests/engine/canvas/canvas_test.h"
#include "tests/engine/render/offscreen.h"

namespace engine {

// Canvases over a plain background, rendered by OpenGL without a display.
struct DrawnUi {
  DrawnUi(glm::ivec2 size, const Colour& ground) : display(size) {
    Screen::SetSize(size);
    Object::Create("eye").Add<Camera>().background = ground;
  }
  // Draws a frame and returns its picture.
  std::shared_ptr<Texture> Draw() {
    engine.Step(kFrame);
    return display.renderer->Read();
  }

  const Offscreen display;
  Engine engine;
  SceneDrawer drawer{*display.renderer};
  Ui ui;
};

}  // namespace engine
