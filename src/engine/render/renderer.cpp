#include "engine/render/renderer.h"

#include "engine/render/mesh.h"
#include "engine/render/screen.h"
#include "engine/render/texture.h"

namespace engine {

glm::ivec2 Target::size() const {
  if (isScreen()) return Screen::size();
  const Texture& part = colour != nullptr ? *colour : *depth;
  return {part.width, part.height};
}

namespace {

// Draws nothing, for tests and for machines that needn't show anything.
class NullRenderer : public Renderer {
  void AddShader(const std::string&, const Shader&) override {}
  void Draw(const View&, std::span<const DrawItem> items) override {
    for (const DrawItem& item : items) {
      ++count_.items;
      count_.triangles += (item.indexCount != 0 ? item.indexCount : item.mesh->indices.size()) / 3;
    }
  }
  void Run(const CommandList& commands) override { count_.commands += commands.size(); }
  std::shared_ptr<Texture> Read(const Target& target) override {
    return std::make_shared<Texture>(target.size().x, target.size().y);
  }
};

}  // namespace

std::unique_ptr<Renderer> MakeNullRenderer() { return std::make_unique<NullRenderer>(); }

}  // namespace engine
