#pragma once

#include <epoxy/gl.h>

#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/render/renderer.h"
#include "engine/render/texture.h"

namespace engine {

// GlTrash collects the names of textures and buffers whose owners are gone, until the renderer deletes them.
// Owners may be destroyed on any thread, and after the renderer.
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

  // Returns the name of a texture after uploading its changes. For null, that is a white texture.
  GLuint Name(const std::shared_ptr<Texture>& texture);
  void Bind(const Target& target);
  void Free(const std::vector<GLuint>& textures);

 private:
  struct Gpu;
  void Upload(const Texture& texture, Gpu& gpu);

  std::shared_ptr<GlTrash> trash_;
  std::shared_ptr<Texture> white_;
  std::map<std::pair<GLuint, GLuint>, GLuint> framebuffers_;  // keyed by colour and depth texture
  std::vector<std::uint8_t> flipped_;
};

// The buffers of a mesh that is large enough to have its own. The vertex buffer contains one attribute after
// the other.
struct GlMesh : GpuResource {
  GlMesh(const Mesh& mesh, std::shared_ptr<GlTrash> trash);
  ~GlMesh() override;
  // Returns the mesh's buffers in this context. They are created if they don't exist or are out of date.
  static const GlMesh& Of(const Mesh& mesh, const std::shared_ptr<GlTrash>& trash);

  static constexpr std::size_t kNone = ~std::size_t{0};
  // Offsets of the attributes in the vertex buffer. Positions come first.
  std::size_t normals = kNone, uvs = kNone, colours = kNone;
  GLsizei indexCount = 0;
  GLuint vertexBuffer = 0, indexBuffer = 0;

 private:
  std::shared_ptr<GlTrash> trash_;
  std::uint32_t version_;
};

}  // namespace engine
