#include "engine/canvas/atlas.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "engine/render/texture.h"
#include "engine/text/font.h"

namespace engine {

namespace {

constexpr int kLeastHeight = 1024, kMostHeight = 4096;
constexpr int kLargestPicture = 256;  // pixels; larger pictures are drawn from their own texture
constexpr int kTallestGlyph = 320;

Atlas* currentAtlas = nullptr;

}  // namespace

std::shared_ptr<const Material> CanvasMaterial(std::shared_ptr<Texture> texture) {
  static const int kTexture = ValueId("_MainTex");
  auto material = std::make_shared<Material>();
  material->shader = "UI";
  material->queue = 3000;
  material->values.Set(kTexture, std::move(texture));
  return material;
}

Atlas::Atlas() : fontGeneration_(Font::generation()) {
  currentAtlas = this;
  Clear();
}

Atlas::~Atlas() {
  if (currentAtlas == this) currentAtlas = nullptr;
}

Atlas& Atlas::Current() {
  if (currentAtlas == nullptr) throw std::logic_error("canvases need a Ui");
  return *currentAtlas;
}

void Atlas::Show(std::shared_ptr<Texture> texture) {
  texture_ = std::move(texture);
  material_ = CanvasMaterial(texture_);
  ++generation_;
}

void Atlas::Clear() {
  Show(std::make_shared<Texture>(kWidth, kLeastHeight));
  glyphs_.clear();
  pictures_.clear();
  stbrp_init_target(&room_, kWidth, kMostHeight, nodes_.data(), kWidth);
  Reserve(4, 4);  // for the white spot in the corner
  for (int y = 0; y < 4; ++y) std::fill_n(texture_->pixels.begin() + y * kWidth * 4, 4 * 4, 255);
}

glm::vec2 Atlas::white() const { return UvOf(2, 2, 0, 0).min; }

Area Atlas::UvOf(int x, int y, int width, int height) const {
  const glm::vec2 size(texture_->width, texture_->height);
  return {glm::vec2(x, size.y - y - height) / size, glm::vec2(x + width, size.y - y) / size};
}

void Atlas::Grow() {
  auto larger = std::make_shared<Texture>(kWidth, texture_->height * 2);
  std::ranges::copy(texture_->pixels, larger->pixels.begin());
  Show(std::move(larger));
  const auto halve = [](Area& uv) { uv = {{uv.min.x, (uv.min.y + 1) / 2}, {uv.max.x, (uv.max.y + 1) / 2}}; };
  for (auto& [key, glyph] : glyphs_) halve(glyph.uv);
  for (auto& [key, picture] : pictures_) halve(picture.uv);
}

glm::ivec2 Atlas::Reserve(int width, int height) {
  stbrp_rect piece{.w = width, .h = height};
  if (stbrp_pack_rects(&room_, &piece, 1) == 0) {
    Clear();
    stbrp_pack_rects(&room_, &piece, 1);
  }
  while (piece.y + height > texture_->height) Grow();
  return {piece.x, piece.y};
}

const Atlas::Glyph& Atlas::GlyphOf(std::uint32_t glyph, int pixels, bool bold) {
  const std::uint64_t key = std::uint64_t(glyph) << 32 | pixels << 1 | bold;
  if (const auto found = glyphs_.find(key); found != glyphs_.end()) return found->second;

  const GlyphPicture picture = Font::Current().Draw(glyph, pixels, bold);
  Glyph made;
  if (picture.width > 0 && picture.height > 0 && picture.width < kWidth / 2 &&
      picture.height < kTallestGlyph) {
    const glm::ivec2 at = Reserve(picture.width + 2, picture.height + 2) + 1;  // leaves a gap on all sides
    for (int y = 0; y < picture.height; ++y) {
      std::uint8_t* to = &texture_->pixels[((at.y + y) * kWidth + at.x) * 4];
      for (int x = 0; x < picture.width; ++x, to += 4) {
        to[0] = to[1] = to[2] = 255;
        to[3] = picture.alpha[y * picture.width + x];
      }
    }
    texture_->Changed(at.y, at.y + picture.height);
    made.uv = UvOf(at.x, at.y, picture.width, picture.height);
    made.offset = {picture.left, picture.top - picture.height};
    made.size = {picture.width, picture.height};
  }
  return glyphs_[key] = made;
}

const Area* Atlas::PlaceOf(const std::shared_ptr<Texture>& picture) {
  if (picture->drawn || picture->format != PixelFormat::Rgba8 || picture->filter != Filter::Linear ||
      picture->wrap != Wrap::Clamp || std::max(picture->width, picture->height) > kLargestPicture ||
      picture->pixels.size() != std::size_t(picture->width) * picture->height * 4 ||
      picture->pixels.empty()) {
    return nullptr;
  }
  if (const auto found = pictures_.find(picture.get()); found != pictures_.end()) {
    if (found->second.source.lock() == picture) return &found->second.uv;
  }
  const glm::ivec2 at = Reserve(picture->width + 2, picture->height + 2) + 1;
  Copy(*picture, at.x, at.y);
  Picture& made = pictures_[picture.get()];
  made = {picture,
          picture->version,
          at,
          {picture->width, picture->height},
          UvOf(at.x, at.y, picture->width, picture->height)};
  return &made.uv;
}

// Copies a picture into the atlas, and repeats its outermost pixels around it, so that it has clean edges
// when it is stretched.
void Atlas::Copy(const Texture& picture, int x, int y) {
  for (int line = -1; line <= picture.height; ++line) {
    const std::uint8_t* from = &picture.pixels[std::clamp(line, 0, picture.height - 1) * picture.width * 4];
    std::uint8_t* to = &texture_->pixels[((y + line) * kWidth + x) * 4];
    std::memcpy(to, from, picture.width * 4);
    std::memcpy(to - 4, from, 4);
    std::memcpy(to + picture.width * 4, from + (picture.width - 1) * 4, 4);
  }
  texture_->Changed(y - 1, y + picture.height + 1);
}

void Atlas::Refresh() {
  if (fontGeneration_ != Font::generation()) {
    fontGeneration_ = Font::generation();
    Clear();
  }
  for (auto& [key, picture] : pictures_) {
    const auto source = picture.source.lock();
    if (source == nullptr || source->version == picture.version) continue;
    picture.version = source->version;
    if (glm::ivec2(source->width, source->height) != picture.size) {
      picture.source.reset();  // the picture gets a new place when it is drawn again
      ++generation_;
    } else if (!source->pixels.empty()) {
      Copy(*source, picture.at.x, picture.at.y);
    }
  }
}

}  // namespace engine
