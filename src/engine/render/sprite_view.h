#pragma once

#include "engine/render/drawable.h"
#include "engine/render/sprite.h"

namespace engine {

// Shows a sprite in the field, upright in its object's space; its border keeps its size when it is stretched.
class SpriteView : public Drawable {
 public:
  std::shared_ptr<const Sprite> sprite;
  glm::vec2 size{0};  // in the object's units; none: that of the sprite
  glm::vec4 colour{1};
  std::shared_ptr<const Material> material;

 protected:
  void AddItems(const Camera& camera, std::vector<DrawItem>& items) override;

 private:
  void Build();

  std::shared_ptr<Mesh> mesh_ = std::make_shared<Mesh>();
  Values values_;
};

}  // namespace engine
