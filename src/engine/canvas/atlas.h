#pragma once

#include <stb_rect_pack.h>

#include <array>
#include <cstdint>
#include <memory>
#include <unordered_map>

#include "engine/canvas/area.h"
#include "engine/render/material.h"

namespace engine {

// Returns a material that draws a texture with the shader for canvases.
std::shared_ptr<const Material> CanvasMaterial(std::shared_ptr<Texture> texture);

// One texture with most of what canvases draw: the glyphs in use, small pictures, and a white spot for plain
// colours. It grows up to a limit, and is cleared when it is full. Ui owns it.
class Atlas {
 public:
  Atlas();
  ~Atlas();
  Atlas(const Atlas&) = delete;
  Atlas& operator=(const Atlas&) = delete;
  static Atlas& Current();

  struct Glyph {
    Area uv;
    glm::vec2 offset{0}, size{0};  // in pixels; offset leads from the pen to the lower left corner
  };
  const Glyph& GlyphOf(std::uint32_t glyph, int pixels, bool bold);
  // Returns the texture coordinates of a picture, which is added if it isn't there yet. Returns null for a
  // picture that needs its own texture: a large one, or one that a camera draws.
  const Area* PlaceOf(const std::shared_ptr<Texture>& picture);
  glm::vec2 white() const;

  const std::shared_ptr<Texture>& texture() const { return texture_; }
  const std::shared_ptr<const Material>& material() const { return material_; }
  // Rises when anything in the atlas has moved, so that all texture coordinates must be asked for again.
  int generation() const { return generation_; }
  // Copies pictures that have changed, and clears the atlas if the font was replaced. Called once a frame.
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
  // Reserves free space and returns its upper left pixel. Grows or clears the texture if there is none.
  glm::ivec2 Reserve(int width, int height);
  void Grow();
  Area UvOf(int x, int y, int width, int height) const;
  void Copy(const Texture& picture, int x, int y);

  std::shared_ptr<Texture> texture_;
  std::shared_ptr<const Material> material_;
  int generation_ = 0;
  int fontGeneration_;
  stbrp_context room_;
  std::array<stbrp_node, kWidth> nodes_;  // working memory of room_
  std::unordered_map<std::uint64_t, Glyph> glyphs_;
  std::unordered_map<const Texture*, Picture> pictures_;
};

}  // namespace engine
