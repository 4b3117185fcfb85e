#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/render/camera.h"
#include "engine/render/scene_drawer.h"
#include "engine/scene/maths.h"

namespace field {

// Records everything that the cameras drew in the last frame.
struct RecordingRenderer : engine::Renderer {
  void AddShader(const std::string&, const engine::Shader&) override {}
  void Draw(const engine::View&, std::span<const engine::DrawItem> drawn) override {
    next.insert(next.end(), drawn.begin(), drawn.end());
  }
  void Run(const engine::CommandList&) override {}
  std::shared_ptr<engine::Texture> Read(const engine::Target&) override { return nullptr; }
  void EndFrame() override { items = std::exchange(next, {}); }

  std::vector<engine::DrawItem> items, next;
};

// Adds a camera that looks straight down on everything around the origin.
inline engine::Camera& AddWatcher(float height = 900, float reach = 1500) {
  engine::Object& above = engine::Object::Create("watcher");
  above.SetPosition({0, height, 0});
  above.SetRotation(engine::FromEuler({90, 0, 0}));
  engine::Camera& camera = above.Add<engine::Camera>();
  camera.orthographic = true;
  camera.orthographicSize = reach;
  camera.aspect = 1;
  return camera;
}

}  // namespace field
