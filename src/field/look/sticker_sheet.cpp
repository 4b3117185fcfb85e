#include "field/look/sticker_sheet.h"

#include <cstring>

#include "field/look/figure_models.h"
#include "field/look/thing_models.h"

namespace field {

namespace {

// Draws the picture of a model. Only the head of a figure is shown.
std::shared_ptr<engine::Texture> DrawSticker(int modelId, int pixels, const PictureView& view) {
  if (!IsFigure(modelId)) return DrawPicture(BuildModel(ThingModel(modelId)), pixels, view);
  FigureModel figure = Figure(modelId);
  for (Solid& part : figure.eyes) {
    part.foot += kEyes;
    figure.head.push_back(part);
  }
  return DrawPicture(BuildModel(figure.head), pixels, {.pitch = 8, .yaw = 165, .outline = view.outline});
}

// Returns the part of a picture that isn't empty. Drawing only this part saves half the work.
StickerSheet::Sticker SeenPart(const engine::Texture& picture) {
  glm::ivec2 from(picture.width, picture.height), to(0);
  for (int y = 0; y < picture.height; ++y) {
    for (int x = 0; x < picture.width; ++x) {
      if (picture.pixels[(static_cast<std::size_t>(y) * picture.width + x) * 4 + 3] == 0) continue;
      from = glm::min(from, {x, y});
      to = glm::max(to, {x + 1, y + 1});
    }
  }
  const glm::vec2 size(picture.width, picture.height);
  // The rows of a picture go down, but texture coordinates go up.
  return {{from.x / size.x, 1 - to.y / size.y}, {to.x / size.x, 1 - from.y / size.y}};
}

}  // namespace

StickerSheet& StickerSheet::Icons() {
  static auto& sheet = *new StickerSheet({});
  return sheet;
}
StickerSheet& StickerSheet::Distant() {
  static auto& sheet = *new StickerSheet({.pitch = 30, .yaw = 0, .outline = 0});
  return sheet;
}

const StickerSheet::Sticker& StickerSheet::Find(int modelId) {
  const int next = static_cast<int>(stickers_.size());
  const auto known = stickers_.find(modelId);
  if (known != stickers_.end()) return known->second;
  if (next == kColumns * kColumns) return stickers_.begin()->second;
  const int column = next % kColumns, row = next / kColumns;
  const auto picture = DrawSticker(modelId, kPixels, view_);
  constexpr std::size_t kRow = kPixels * 4;
  for (int y = 0; y < kPixels; ++y) {
    const std::size_t to = ((row * kPixels + y) * kColumns + column) * kRow;
    std::memcpy(&texture_->pixels[to], &picture->pixels[y * kRow], kRow);
  }
  texture_->Changed(row * kPixels, (row + 1) * kPixels);
  Sticker& sticker = stickers_[modelId];
  sticker = SeenPart(*picture);
  sticker.cell = {column * kCell, 1 - (row + 1) * kCell};
  return sticker;
}

}  // namespace field
