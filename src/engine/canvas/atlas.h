#pragma once

#include <stb_rect_pack.h>

#include <array>
#include <cstdint>
#include <memory>
#include <unordered_map>

#include "engine/canvas/area.h"
#include "engine/render/material.h"

namespace engine {

// Draws a texture as canvases do.
std::shared_ptr<const Material> CanvasMaterial(std::shared_ptr<Texture> texture);

// One texture that most of the canvas draws from: the glyphs in use, small pictures, and a white spot for
// plain colour. It grows while it can, and starts over when it is full. Owned by Ui.
class Atlas {
 public:
  Atlas();
  ~Atlas();
  Atlas(const Atlas&) = delete;
  Atlas& operator=(const Atlas&) = delete;
  static Atlas& Current();

  struct Glyph {
    Area uv;
    glm::vec2 offset{0}, size{0};  // in pixels: lower left corner from the pen
  };
  const Glyph& GlyphOf(std::uint32_t glyph, int pixels, bool bold);
  // Where a picture stands; none for one that is too large or drawn by a camera.
  const Area* PlaceOf(const std::shared_ptr<Texture>& picture);
  glm::vec2 white() const;

  const std::shared_ptr<Texture>& texture() const { return texture_; }
  const std::shared_ptr<const Material>& material() const { return material_; }
  // Rises when everything has moved: all uvs must be asked for again.
  int generation() const { return generation_; }
  // Takes over changed pictures and forgets a font that was exchanged. Once a frame.
  void Refresh();

 private:
  struct Picture {
    std::weak_ptr<Texture> source;
    std::uint32_t version = 0;
    glm::ivec2 at{0}, size{0};
    Area uv;
  };
  static constexpr int kWidth = 2048;

  void Clear();
  void Show(std::shared_ptr<Texture> texture);
  // The upper left pixel of free room; grows or clears the texture where there is none.
  glm::ivec2 Reserve(int width, int height);
  void Grow();
  Area UvOf(int x, int y, int width, int height) const;
  void Copy(const Texture& picture, int x, int y);

  std::shared_ptr<Texture> texture_;
  std::shared_ptr<const Material> material_;
  int generation_ = 0;
  int fontGeneration_;
  stbrp_context room_;
  std::array<stbrp_node, kWidth> nodes_;  // of the packer
  std::unordered_map<std::uint64_t, Glyph> glyphs_;
  std::unordered_map<const Texture*, Picture> pictures_;
};

}  // namespace engine
