#pragma once

#include <epoxy/gl.h>

#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/render/renderer.h"
#include "engine/render/texture.h"

namespace engine {

// Names of textures and buffers whose owners are gone. Owners may go on any
// thread, and after the renderer.
class GlTrash {
 public:
  void AddTexture(GLuint name);
  void AddBuffer(GLuint name);
  struct Names {
    std::vector<GLuint> textures, buffers;
  };
  Names Take();

 private:
  std::mutex mutex_;
  Names names_;
};

// Textures and framebuffers of one drawing context.
class GlTextures {
 public:
  explicit GlTextures(std::shared_ptr<GlTrash> trash);
  ~GlTextures();

  // Uploads what has changed. White where there is none.
  GLuint Name(const std::shared_ptr<Texture>& texture);
  void Bind(const Target& target);
  void Free(const std::vector<GLuint>& textures);

 private:
  struct Gpu;
  void Upload(const Texture& texture, Gpu& gpu);

  std::shared_ptr<GlTrash> trash_;
  std::shared_ptr<Texture> white_;
  std::map<std::pair<GLuint, GLuint>, GLuint> framebuffers_;  // by colour and depth
  std::vector<std::uint8_t> flipped_;
};

// The buffers of a mesh that is large enough to have its own. Its attributes
// follow each other, each in one piece.
struct GlMesh : GpuResource {
  GlMesh(const Mesh& mesh, std::shared_ptr<GlTrash> trash);
  ~GlMesh() override;
  // The mesh's buffers in this context, made where there are none or where they are out of date.
  static const GlMesh& Of(const Mesh& mesh, const std::shared_ptr<GlTrash>& trash);

  static constexpr std::size_t kNone = ~std::size_t{0};
  // Where they begin; positions come first.
  std::size_t normals = kNone, uvs = kNone, colours = kNone;
  GLsizei indexCount = 0;
  GLuint vertexBuffer = 0, indexBuffer = 0;

 private:
  std::shared_ptr<GlTrash> trash_;
  std::uint32_t version_;
};

}  // namespace engine
