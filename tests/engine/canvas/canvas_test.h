#pragma once

#include <gmock/gmock.h>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/canvas_tree.h"
#include "engine/canvas/text.h"
#include "engine/canvas/ui.h"
#include "engine/render/screen.h"
#include "engine/text/font.h"
#include "tests/support/log_guard.h"

namespace engine {

inline void PrintTo(const Area& a, std::ostream* out) {
  *out << a.min.x << "," << a.min.y << " to " << a.max.x << "," << a.max.y;
}

constexpr float kFrame = 1 / 30.f;

// A screen of 400 by 600 pixels with one canvas. All characters are squares.
class CanvasTest : public testing::Test {
 protected:
  CanvasTest() {
    Screen::SetSize({400, 600});
    Font::Use(std::make_shared<BoxFont>());
    root = Object::Create("Canvas");
    canvas = root->Add<Canvas>();
  }
  ~CanvasTest() override { Font::Use(nullptr); }

  // Creates a rectangle at the given place on the screen.
  template <class T = Graphic>
  T& Make(std::string name, Area place, Object* parent = nullptr) {
    Object& object = Object::Create(std::move(name), parent != nullptr ? parent : root.get());
    Rect& rect = object.Add<Rect>();
    rect.SetPivot({0, 0});
    rect.Place({0, 0}, place.min, place.size());
    return object.Add<T>();
  }
  void Frame(int count = 1) {
    while (count-- > 0) engine.Step(kFrame);
  }
  void Press(glm::vec2 at, int id = 1) { ui.events.Feed({.id = id, .position = at, .pressed = true}); }
  void Release(glm::vec2 at, int id = 1) { ui.events.Feed({.id = id, .position = at, .pressed = false}); }
  void Tap(glm::vec2 at) {
    Press(at);
    Release(at);
  }

  Engine engine;
  Ui ui;
  Ref<Object> root;
  Ref<Canvas> canvas;
};

}  // namespace engine
