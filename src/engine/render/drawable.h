#pragma once

#include "engine/render/draw_source.h"
#include "engine/scene/object.h"

namespace engine {

// Base class of components that cameras can see. Derived classes add the items to draw.
class Drawable : public Component {
 public:
  int order = 0;  // drawing order within one queue
  // Whether a camera saw this component in the last drawn frame.
  bool isVisible() const { return WasSeen(seen_); }

  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual void AddItems(const Camera& camera, std::vector<DrawItem>& items) = 0;
  // Returns an item in the layer and order of this component. Its mesh is in world coordinates unless `place`
  // is set.
  DrawItem Item(std::shared_ptr<const Mesh> mesh, std::shared_ptr<const Material> material);

 private:
  std::shared_ptr<void> source_;
  std::uint64_t seen_ = 0;
};

// Draws a mesh at the place of its object, once with each material.
class MeshView : public Drawable {
 public:
  MeshView() = default;
  MeshView(std::shared_ptr<const Mesh> mesh, std::shared_ptr<const Material> material)
      : mesh(std::move(mesh)), materials{std::move(material)} {}

  std::shared_ptr<const Mesh> mesh;
  std::vector<std::shared_ptr<const Material>> materials;  // may be shared with other components
  Values values;  // replace the materials' values, for this component only

 protected:
  void AddItems(const Camera& camera, std::vector<DrawItem>& items) override;
};

}  // namespace engine
