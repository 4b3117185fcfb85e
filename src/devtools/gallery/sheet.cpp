#include "devtools/gallery/sheet.h"

#include <algorithm>
#include <cmath>

namespace devtools {

namespace {

constexpr int kGutter = 10;

}  // namespace

Sheet::Sheet(glm::ivec2 size) : picture_(size.x, size.y) { std::ranges::fill(picture_.pixels, 255); }

void Sheet::Put(const engine::Texture& picture, glm::ivec2 corner) {
  for (int y = 0; y < picture.height; ++y) {
    std::copy_n(&picture.pixels[std::size_t(y) * picture.width * 4], picture.width * 4,
                &picture_.pixels[(std::size_t(y + corner.y) * picture_.width + corner.x) * 4]);
  }
}

Sheet Combine(const std::vector<std::shared_ptr<engine::Texture>>& pictures,
              const std::vector<std::shared_ptr<engine::Texture>>& captions) {
  const glm::ivec2 picture(pictures.front()->width, pictures.front()->height);
  const int caption = captions.front()->height, count = static_cast<int>(pictures.size());
  const glm::ivec2 cell = picture + glm::ivec2(kGutter, kGutter + caption);
  // Makes the sheet about one and a half times as wide as high.
  const int columns = std::clamp<int>(std::lround(std::sqrt(1.5 * count * cell.y / cell.x)), 1, count);
  const int rows = (count + columns - 1) / columns;
  Sheet sheet(glm::ivec2(columns, rows) * cell + kGutter);
  for (int i = 0; i < count; ++i) {
    const glm::ivec2 corner = glm::ivec2(i % columns, i / columns) * cell + kGutter;
    sheet.Put(*captions[i], corner);
    sheet.Put(*pictures[i], corner + glm::ivec2(0, caption));
  }
  return sheet;
}

}  // namespace devtools
