#include "engine/render/ribbon.h"

#include <glm/geometric.hpp>
#include <glm/packing.hpp>

#include "engine/render/camera.h"
#include "engine/scene/maths.h"

namespace engine {

void AddRibbon(Mesh& mesh, const Camera& camera, std::span<const RibbonPoint> points) {
  if (points.size() < 2) return;
  const glm::vec3 eye = camera.object().position(), forward = camera.object().forward();
  auto vertex = static_cast<std::uint32_t>(mesh.positions.size());
  for (std::size_t i = 0; i < points.size(); ++i) {
    const RibbonPoint& p = points[i];
    const glm::vec3 along = points[std::min(i + 1, points.size() - 1)].at - points[i > 0 ? i - 1 : 0].at;
    const glm::vec3 toEye = camera.orthographic ? -forward : eye - p.at;
    const glm::vec3 right = Normalise(glm::cross(toEye, along)) * (p.width / 2);
    const float v = static_cast<float>(i) / (points.size() - 1);
    for (const float side : {-1.f, 1.f}) {
      mesh.positions.push_back(p.at + right * side);
      mesh.uvs.push_back({side / 2 + .5f, v});
      mesh.colours.push_back(glm::packUnorm4x8(p.colour));
    }
    if (i + 1 < points.size()) {
      mesh.indices.insert(mesh.indices.end(),
                          {vertex, vertex + 2, vertex + 3, vertex, vertex + 3, vertex + 1});
    }
    vertex += 2;
  }
}

const std::shared_ptr<const Material>& PlainBlended() {
  static const std::shared_ptr<const Material> material = [] {
    auto made = std::make_shared<Material>();
    made->queue = 3000;
    return made;
  }();
  return material;
}

namespace {

// Rebuilds the mesh of a band for one camera.
void Show(Mesh& mesh, const Camera& camera, std::span<const RibbonPoint> points) {
  mesh.Clear();
  AddRibbon(mesh, camera, points);
  mesh.RecomputeBounds();
}

}  // namespace

void LineView::AddItems(const Camera& camera, std::vector<DrawItem>& items) {
  if (points.size() < 2) return;
  const std::size_t count = points.size() + closed;
  std::vector<RibbonPoint> band;
  for (std::size_t i = 0; i < count; ++i) {
    const glm::vec3& p = points[i % points.size()];
    const float t = static_cast<float>(i) / (count - 1);
    band.push_back(
        {object().TransformPoint(p), Lerp(startWidth, endWidth, t), Lerp(startColour, endColour, t)});
  }
  Show(*mesh_, camera, band);
  items.push_back(Item(mesh_, material != nullptr ? material : PlainBlended()));
}

void Trail::OnLateUpdate() {
  const float delta = Engine::Current().clock().delta;
  for (Point& point : points_) point.age += delta;
  std::erase_if(points_, [this](const Point& point) { return point.age >= lifetime; });
  const glm::vec3 here = object().position();
  if (points_.empty() || glm::distance(points_.back().at, here) >= step) points_.push_back({here, 0});
}

void Trail::OnDisable() {
  Drawable::OnDisable();
  Clear();
}

void Trail::AddItems(const Camera& camera, std::vector<DrawItem>& items) {
  std::vector<RibbonPoint> band;
  for (const Point& point : points_) {
    band.push_back({point.at, width * widthMultiplier,
                    Lerp(startColour, endColour, point.age / std::max(lifetime, 1e-6f))});
  }
  band.push_back({object().position(), width * widthMultiplier, startColour});
  Show(*mesh_, camera, band);
  if (!mesh_->indices.empty()) items.push_back(Item(mesh_, material != nullptr ? material : PlainBlended()));
}

}  // namespace engine
