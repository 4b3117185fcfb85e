/*
 * Registers a draw source while a component is enabled, through which each camera whose mask has
 * the component's layer collects its items.
 */
#include "engine/render/drawable.h"

#include "engine/render/camera.h"

namespace engine {

void Drawable::OnEnable() {
  source_ = AddDrawSource([this](const Camera& camera, std::vector<DrawItem>& items) {
    if ((camera.cullingMask >> object().layer() & 1) != 0) AddItems(camera, items);
  });
}

// The source captures this, so it has to go before the component does; dropping the handle ends
// the calls.
void Drawable::OnDisable() { source_.reset(); }

DrawItem Drawable::Item(std::shared_ptr<const Mesh> mesh, std::shared_ptr<const Material> material) {
  DrawItem item;
  item.mesh = std::move(mesh);
  item.material = std::move(material);
  item.layer = object().layer();
  item.order = order;
  item.seen = &seen_;
  return item;
}

void MeshView::AddItems(const Camera&, std::vector<DrawItem>& items) {
  if (mesh == nullptr) return;
  for (const auto& material : materials) {
    DrawItem& item = items.emplace_back(Item(mesh, material));
    item.own = &values;
    item.place = object().localToWorld();
  }
}

}  // namespace engine
