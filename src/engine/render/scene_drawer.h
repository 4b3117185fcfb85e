#pragma once

#include <memory>
#include <vector>

#include "engine/render/camera.h"

namespace engine {

// SceneDrawer draws the scene with a renderer, once a frame: every enabled camera in its order, then the
// items that lie on the screen. Owned by the main loop, or by a test.
class SceneDrawer {
 public:
  explicit SceneDrawer(Renderer& renderer);

 private:
  void Draw();
  void Draw(Camera& camera);
  const Target& Smaller(const Target& target, float resolution);
  void Cull(const Camera& camera, const View& view);

  Renderer& renderer_;
  std::shared_ptr<void> drawing_;
  Target smaller_;
  // These are members only to reuse their memory.
  std::vector<DrawItem> items_;
  std::vector<Ref<Camera>> cameras_;
};

}  // namespace engine
