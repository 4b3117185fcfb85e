#include "ui/widgets/numbers_image.h"

namespace ui {

using engine::Sprite;

void NumbersImage::SetNumberSprites(theme::Numerals sprites) {
  numberSprites_ = std::move(sprites);
  SetDirty();
}

void NumbersImage::SetValue(int value) {
  if (std::exchange(value_, value) != value) SetDirty();
}

void NumbersImage::SetDigit(int digit, bool fillZero) {
  digit_ = digit;
  fillZero_ = fillZero;
  SetDirty();
}

glm::vec2 NumbersImage::CalculateDisplaySize() const {
  glm::vec2 size(-m_Space, 0);
  int count = 0;
  numberSprites_.ForEach(value_, digit_, fillZero_, [&](const Sprite& sprite) {
    size += glm::vec2(sprite.size().x + m_Space, sprite.size().y);
    ++count;
  });
  return count > 0 ? size / glm::vec2(1, count) : glm::vec2(0);
}

void NumbersImage::OnPopulateMesh(engine::Geometry& geometry) {
  if (numberSprites_.texture() == nullptr) return;
  const engine::Area area = rect().area();
  const glm::vec2 size = CalculateDisplaySize();
  glm::vec2 corner = glm::mix(area.min, area.max - size, engine::PivotOf(m_Anchor));
  corner.x += size.x;
  numberSprites_.ForEach(value_, digit_, fillZero_, [&](const Sprite& sprite) {
    corner.x -= sprite.size().x;
    geometry.AddQuad(engine::Area::At(corner, sprite.size()), engine::OuterUv(sprite), packedColour());
    corner.x -= m_Space;
  });
}

std::shared_ptr<engine::Texture> NumbersImage::texture() const { return numberSprites_.texture(); }

}  // namespace ui
