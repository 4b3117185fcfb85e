#include "field/look/sticker_sheet.h"

#include <cstring>

#include "field/look/figure_models.h"
#include "field/look/thing_models.h"

namespace App::Field::Look {

namespace {

// People show their faces.
std::shared_ptr<engine::Texture> DrawSticker(int modelId, int pixels, const PictureView& view) {
  if (!IsFigure(modelId)) return DrawPicture(BuildModel(ThingModel(modelId)), pixels, view);
  FigureModel figure = Figure(modelId);
  for (Solid& part : figure.eyes) {
    part.foot += kEyes;
    figure.head.push_back(part);
  }
  return DrawPicture(BuildModel(figure.head), pixels, {.pitch = 8, .yaw = 165, .outline = view.outline});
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

glm::vec4 StickerSheet::Find(int modelId) {
  const int next = static_cast<int>(m_Cells.size());
  const bool isFull = next == kColumns * kColumns;
  const auto known = m_Cells.find(modelId);
  const int cell = known != m_Cells.end() ? known->second : isFull ? 0 : next;
  const int column = cell % kColumns, row = cell / kColumns;
  if (known == m_Cells.end() && !isFull) {
    m_Cells.emplace(modelId, cell);
    const auto picture = DrawSticker(modelId, kPixels, m_View);
    constexpr std::size_t kRow = kPixels * 4;
    for (int y = 0; y < kPixels; ++y) {
      const std::size_t to = ((row * kPixels + y) * kColumns + column) * kRow;
      std::memcpy(&m_Texture->pixels[to], &picture->pixels[y * kRow], kRow);
    }
    m_Texture->Changed(row * kPixels, (row + 1) * kPixels);
  }
  constexpr float kSize = 1.f / kColumns;
  return {column * kSize, 1 - (row + 1) * kSize, kSize, kSize};
}

}  // namespace App::Field::Look
