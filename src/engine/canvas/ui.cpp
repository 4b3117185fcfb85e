#include "engine/canvas/ui.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_tree.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/player_input.h"
#include "engine/render/camera.h"
#include "engine/render/draw_source.h"
#include "engine/render/screen.h"

namespace engine {

namespace {

// Returns the matrix that places a camera's canvas in front of it, so that the canvas's pixels match those of
// the screen.
glm::mat4 BeforeCamera(const Camera& camera) {
  const auto corners = camera.FrustumCorners(camera.nearPlane * 2);
  const glm::vec2 screen = Screen::size();
  const glm::vec3 right = (corners[3] - corners[0]) / screen.x, up = (corners[1] - corners[0]) / screen.y;
  return camera.object().localToWorld() *
         glm::mat4(glm::vec4(right, 0), glm::vec4(up, 0), glm::vec4(0, 0, 1, 0), glm::vec4(corners[0], 1));
}

void AddItems(Canvas& canvas, const glm::mat4& space, std::vector<DrawItem>& items) {
  for (const DrawItem& item : canvas.tree().items()) {
    DrawItem& added = items.emplace_back(item);
    added.place = space * canvas.object().localToWorld();
    added.layer = canvas.object().layer();
    added.order = canvas.order * kOrdersOfCanvas + static_cast<int>(items.size());
  }
}

}  // namespace

Ui::Ui() {
  hooks_.push_back(Engine::Current().At(Moment::Layout, [this] { Update(); }));
  hooks_.push_back(AddDrawSource([](const Camera& camera, std::vector<DrawItem>& items) {
    for (Canvas* canvas : Canvas::All()) {
      if (canvas->root().camera == &camera) AddItems(*canvas, BeforeCamera(camera), items);
    }
  }));
  hooks_.push_back(AddScreenSource([](std::vector<DrawItem>& items) {
    for (Canvas* canvas : Canvas::All()) {
      if (!canvas->root().camera) AddItems(*canvas, glm::mat4(1), items);
    }
  }));
}

Ui::Ui(Input& input) : Ui() { hooks_.push_back(PassOn(input, events)); }

void Ui::Update() {
  for (Canvas* canvas : Canvas::All()) canvas->FitScreen();
  Layout::Update();
  atlas_.Refresh();
  for (Canvas* canvas : Canvas::All()) {
    canvas->tree().Update();
    canvas->tree().Build();
  }
}

}  // namespace engine
