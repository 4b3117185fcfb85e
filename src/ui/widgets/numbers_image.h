#pragma once

#include <array>

#include "engine/canvas/image.h"
#include "engine/text/text_settings.h"

namespace ui {

// A number made of pictures of its digits, which are parts of one texture.
class NumbersImage : public engine::Graphic {
 public:
  using Sprites = std::array<std::shared_ptr<engine::Sprite>, 10>;

  std::shared_ptr<engine::Sprite> m_PlusSprite, m_MinusSprite;  // in front of the number, where they are set
  engine::TextAnchor m_Anchor = engine::TextAnchor::MiddleCenter;
  float m_Space = 0;  // between the pictures

  void SetNumberSprites(Sprites sprites);
  int value() const { return m_Value; }
  void SetValue(int value);
  // At most so many digits are shown, the lowest ones; with zeros in front there are always as many.
  void SetDigit(int digit, bool fillZero = false);

  // Of the number as it is shown.
  glm::vec2 CalculateDisplaySize() const;

  void OnPopulateMesh(engine::Geometry& geometry) override;
  std::shared_ptr<engine::Texture> texture() const override;

 private:
  template <class F>
  void ForEachPicture(F visit) const;  // from the right

  Sprites m_NumberSprites;
  int m_Value = 0, m_Digit = 10;
  bool m_FillZero = false;
};

}  // namespace ui
