#pragma once

#include "engine/render/scene_drawer.h"
#include "tests/engine/canvas/canvas_test.h"
#include "tests/engine/render/offscreen.h"

namespace engine {

// Canvases over a plain ground, drawn by the machine's OpenGL without a display.
struct DrawnUi {
  DrawnUi(glm::ivec2 size, const Colour& ground) : display(size) {
    Screen::SetSize(size);
    Object::Create("eye").Add<Camera>().background = ground;
  }
  // What the next frame looks like.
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
