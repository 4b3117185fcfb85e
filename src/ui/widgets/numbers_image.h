#pragma once

#include "engine/canvas/image.h"
#include "engine/text/text_settings.h"
#include "ui/theme/numerals.h"

namespace ui {

// A number made of pictures of its digits, which are parts of one texture.
class NumbersImage : public engine::Graphic {
 public:
  NumbersImage() { role = Role::Picture; }

  engine::TextAnchor m_Anchor = engine::TextAnchor::MiddleCenter;
  float m_Space = 0;  // distance between the pictures

  void SetNumberSprites(theme::Numerals sprites);
  int value() const { return value_; }
  void SetValue(int value);
  // Sets how many digits are shown at most, from the lowest one on. `fillZero` fills the rest with zeros.
  void SetDigit(int digit, bool fillZero = false);

  // Returns the size of the number as it is shown.
  glm::vec2 CalculateDisplaySize() const;

  void OnPopulateMesh(engine::Geometry& geometry) override;
  std::shared_ptr<engine::Texture> texture() const override;

 private:
  theme::Numerals numberSprites_;
  int value_ = 0, digit_ = 10;
  bool fillZero_ = false;
};

}  // namespace ui
