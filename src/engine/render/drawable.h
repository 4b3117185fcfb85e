#pragma once

#include "engine/render/draw_source.h"
#include "engine/scene/object.h"

namespace engine {

// A component that cameras can see: derive, and add items.
class Drawable : public Component {
 public:
  int order = 0;  // within one queue
  // Seen by a camera in the last drawn frame.
  bool isVisible() const { return WasSeen(seen_); }

  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual void AddItems(const Camera& camera, std::vector<DrawItem>& items) = 0;
  // An item in the layer and order of this component. It stands in the world where `place` is left alone.
  DrawItem Item(std::shared_ptr<const Mesh> mesh, std::shared_ptr<const Material> material);

 private:
  std::shared_ptr<void> source_;
  std::uint64_t seen_ = 0;
};

// Draws a mesh where its object is, each material over the whole of it.
class MeshView : public Drawable {
 public:
  MeshView() = default;
  MeshView(std::shared_ptr<const Mesh> mesh, std::shared_ptr<const Material> material)
      : mesh(std::move(mesh)), materials{std::move(material)} {}

  std::shared_ptr<const Mesh> mesh;
  std::vector<std::shared_ptr<const Material>> materials;  // shared with others, or this one's own
  Values values;                                           // of this one alone, over the materials'

 protected:
  void AddItems(const Camera& camera, std::vector<DrawItem>& items) override;
};

}  // namespace engine
