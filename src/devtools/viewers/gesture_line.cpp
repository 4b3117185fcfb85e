#include "devtools/viewers/gesture_line.h"

#include <spdlog/spdlog.h>

#include <nlohmann/json.hpp>

#include "engine/files/files.h"
#include "engine/render/camera.h"
#include "engine/scene/catalogue.h"
#include "ui/theme/look.h"

namespace devtools {

using namespace engine;

std::vector<Gesture> ReadGestures() {
  const auto file = Catalogue::Current().assets() / "devtools/gestures.json";
  std::vector<Gesture> gestures;
  try {
    const auto content = nlohmann::ordered_json::parse(ReadFile(file).value_or("{}"));
    for (const auto& [name, points] : content.items()) {
      Gesture& gesture = gestures.emplace_back(Gesture{name, {}});
      for (const auto& point : points) gesture.points.emplace_back(point.at(0), point.at(1));
    }
  } catch (const nlohmann::json::exception& error) {
    spdlog::warn("{}: {}", file.string(), error.what());
  }
  return gestures;
}

void GestureLine::OnCreate() {
  startColour = ui::theme::kAccent;
  endColour = ui::theme::kStone;  // another colour, to show in which direction the finger moves
}

void GestureLine::AddItems(const Camera& camera, std::vector<DrawItem>& items) {
  constexpr float kDistance = 1.5f, kPixels = 8;
  const glm::vec3 middle =
      camera.WorldToScreen(camera.object().position() + camera.object().forward() * kDistance);
  const auto at = [&](const glm::vec2& shift) {
    return camera.ScreenToWorld(glm::vec3(glm::vec2(middle) + shift, kDistance));
  };
  points.clear();
  for (const glm::vec2& point : gesture_)
    points.push_back(object().InverseTransformPoint(at(point * m_Scale)));
  startWidth = endWidth = glm::distance(at({}), at({0, kPixels}));
  LineView::AddItems(camera, items);
}

}  // namespace devtools
