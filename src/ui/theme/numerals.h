#pragma once

#include <array>
#include <cstdint>
#include <cstdlib>

#include "engine/text/colour.h"
#include "ui/theme/shapes.h"

namespace ui::theme {

// The pictures that numbers are made of: parts of one texture.
struct Numerals {
  std::array<std::shared_ptr<engine::Sprite>, 10> digits;
  std::shared_ptr<engine::Sprite> plus{}, minus{};  // before a number; none where its sign isn't shown

  std::shared_ptr<engine::Texture> texture() const {
    return digits[0] != nullptr ? digits[0]->texture : nullptr;
  }

  // Visits the pictures of a number from right to left. Of many digits the lowest ones are shown.
  template <class F>
  void ForEach(int value, int mostDigits, bool fillsZero, F visit) const {
    std::int64_t rest = std::abs(std::int64_t{value});
    for (int i = 0; i < mostDigits && (i == 0 || rest > 0 || fillsZero); ++i, rest /= 10) {
      visit(*digits[rest % 10]);
    }
    const auto& sign = value > 0 ? plus : minus;
    if (value != 0 && sign != nullptr) visit(*sign);
  }
};

// Large and bold, with a pale rim, so that they can be read on any ground. An icon goes with each sign. Two
// neighbours may share a rim.
inline constexpr int kNumeralRim = 5;  // pixels
Numerals DrawNumerals(const engine::Colour& colour, Icon icon, int letterPixels = 48);

}  // namespace ui::theme
