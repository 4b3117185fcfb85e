#pragma once

#include <epoxy/gl.h>

#include <map>

#include "engine/render/renderer.h"

namespace engine {

// The graphics card's side of a texture; goes with it.
struct GlTexture : GpuResource {
  ~GlTexture() override { glDeleteTextures(1, &name); }
  GLuint name = 0;
  std::uint32_t version = 0;
};

// Brings textures and targets to the card. Part of the GL renderer.
class GlTextures {
 public:
  ~GlTextures();

  // The texture's name, up to date.
  GLuint Use(const Texture& texture);
  // Makes drawing go to the target.
  void Bind(const Target& target);

 private:
  static void Upload(const Texture& texture, int firstRow, int endRow, bool whole);

  struct Frame {
    GLuint name;
    std::weak_ptr<GpuResource> colour, depth;
  };
  std::map<std::pair<GLuint, GLuint>, Frame> frames_;
};

}  // namespace engine
