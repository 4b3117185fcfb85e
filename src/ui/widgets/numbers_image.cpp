#include "ui/widgets/numbers_image.h"

namespace ui {

using engine::Sprite;

void NumbersImage::SetNumberSprites(theme::Numerals sprites) {
  m_NumberSprites = std::move(sprites);
  SetDirty();
}

void NumbersImage::SetValue(int value) {
  if (std::exchange(m_Value, value) != value) SetDirty();
}

void NumbersImage::SetDigit(int digit, bool fillZero) {
  m_Digit = digit;
  m_FillZero = fillZero;
  SetDirty();
}

glm::vec2 NumbersImage::CalculateDisplaySize() const {
  glm::vec2 size(-m_Space, 0);
  int count = 0;
  m_NumberSprites.ForEach(m_Value, m_Digit, m_FillZero, [&](const Sprite& sprite) {
    size += glm::vec2(sprite.size().x + m_Space, sprite.size().y);
    ++count;
  });
  return count > 0 ? size / glm::vec2(1, count) : glm::vec2(0);
}

void NumbersImage::OnPopulateMesh(engine::Geometry& geometry) {
  if (m_NumberSprites.texture() == nullptr) return;
  const engine::Area area = rect().area();
  const glm::vec2 size = CalculateDisplaySize();
  glm::vec2 corner = glm::mix(area.min, area.max - size, engine::PivotOf(m_Anchor));
  corner.x += size.x;
  m_NumberSprites.ForEach(m_Value, m_Digit, m_FillZero, [&](const Sprite& sprite) {
    corner.x -= sprite.size().x;
    geometry.AddQuad(engine::Area::At(corner, sprite.size()), engine::OuterUv(sprite), packedColour());
    corner.x -= m_Space;
  });
}

std::shared_ptr<engine::Texture> NumbersImage::texture() const { return m_NumberSprites.texture(); }

}  // namespace ui
