#pragma once

#include <array>
#include <cstdint>
#include <cstdlib>

#include "engine/text/colour.h"
#include "ui/theme/shapes.h"

namespace ui::theme {

// The sprites of which numbers are composed: parts of one texture.
struct Numerals {
  std::array<std::shared_ptr<engine::Sprite>, 10> digits;
  std::shared_ptr<engine::Sprite> plus{}, minus{};  // before a number; null if signs aren't shown

  std::shared_ptr<engine::Texture> texture() const {
    return digits[0] != nullptr ? digits[0]->texture : nullptr;
  }

  // Calls `visit` with the sprites of a number, from right to left. At most the lowest `mostDigits` digits
  // are shown.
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

// Draws large, bold digits with a pale rim, so that they can be read on any background. `icon` is drawn
// before each sign. In a number, the rims of neighbouring digits may overlap.
inline constexpr int kNumeralRim = 5;  // pixels
Numerals DrawNumerals(const engine::Colour& colour, Icon icon, int letterPixels = 48);

}  // namespace ui::theme
