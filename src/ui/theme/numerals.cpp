#include "ui/theme/numerals.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <string_view>

#include "engine/render/texture.h"
#include "engine/text/font.h"
#include "ui/theme/look.h"

namespace ui::theme {

using engine::Colour;
using engine::Font;
using engine::Sprite;
using engine::Texture;

namespace {

constexpr int kRim = kNumeralRim;

// The pixels of all digits and signs, side by side. They are drawn here before they are coloured.
struct Row {
  explicit Row(int letter) : letter(letter), height(letter * 3 / 4 + 2 * kRim) {}

  int letter, height;  // font size, and height of the row in pixels
  int width = 0;
  std::vector<float> covered;  // how much of each pixel is covered, column by column, from the top

  void Widen(int by) {
    width += by;
    covered.resize(std::size_t(width) * height);
  }
  float At(int x, int y) const {
    const bool isInside = x >= 0 && x < width && y >= 0 && y < height;
    return isInside ? covered[std::size_t(x) * height + y] : 0;
  }
  void Set(int x, int y, float value) {
    if (x >= 0 && x < width && y >= 0 && y < height) covered[std::size_t(x) * height + y] = value;
  }
};

void AddLetter(Row& row, char32_t letter) {
  engine::ShapedCharacter shape;
  Font::Current().Shape({&letter, 1}, row.letter, true, {&shape, 1});
  const engine::GlyphPicture picture = Font::Current().Draw(shape.glyph, row.letter, true);
  const int left = row.width + kRim;
  row.Widen(picture.width + 2 * kRim);
  for (int y = 0; y < picture.height; ++y) {
    for (int x = 0; x < picture.width; ++x)
      row.Set(left + x, row.height - kRim - picture.top + y,
              picture.alpha[std::size_t(y) * picture.width + x] / 255.f);
  }
}

void AddIcon(Row& row, Icon icon) {
  const Texture& drawing = *Picture(icon)->texture;
  const int left = row.width;
  row.Widen(row.height);
  const float step = float(drawing.width) / row.height;
  for (int y = 0; y < row.height; ++y) {
    for (int x = 0; x < row.height; ++x) {
      const auto from = glm::ivec2(glm::vec2(x, y) * step);
      row.Set(left + x, y, drawing.pixels[(std::size_t(from.y) * drawing.width + from.x) * 4 + 3] / 255.f);
    }
  }
}

// Returns the share of a pixel that is covered by a letter or by the rim around it.
float RimAt(const Row& row, int x, int y) {
  float most = 0;
  for (int dx = -kRim; dx <= kRim; ++dx) {
    for (int dy = -kRim; dy <= kRim; ++dy) {
      const float reach = kRim + .5f - std::hypot(float(dx), float(dy));
      if (reach > 0) most = std::max(most, row.At(x + dx, y + dy) * std::min(reach, 1.f));
    }
  }
  return most;
}

std::shared_ptr<Texture> Paint(const Row& row, const Colour& colour) {
  auto texture = std::make_shared<Texture>(row.width, row.height);
  std::uint8_t* pixel = texture->pixels.data();
  for (int y = 0; y < row.height; ++y) {
    for (int x = 0; x < row.width; ++x) {
      const float letter = row.At(x, y);
      const Colour shown(glm::mix(glm::vec3(kPaper), glm::vec3(colour), letter), RimAt(row, x, y));
      for (int part = 0; part < 4; ++part)
        *pixel++ = static_cast<std::uint8_t>(std::lround(shown[part] * 255));
    }
  }
  return texture;
}

}  // namespace

Numerals DrawNumerals(const Colour& colour, Icon icon, int letterPixels) {
  constexpr std::u32string_view kSigns = U"+\u2212";
  Row row(letterPixels);
  std::vector<int> ends{0};
  for (char32_t digit = U'0'; digit <= U'9'; ++digit) {
    AddLetter(row, digit);
    ends.push_back(row.width);
  }
  for (const char32_t sign : kSigns) {
    AddIcon(row, icon);
    AddLetter(row, sign);
    ends.push_back(row.width);
  }
  const auto texture = Paint(row, colour);
  const auto part = [&](std::size_t i) {
    auto sprite = std::make_shared<Sprite>(texture);
    sprite->rect = {ends[i], 0, ends[i + 1] - ends[i], row.height};
    return sprite;
  };
  Numerals numerals;
  for (std::size_t i = 0; i < 10; ++i) numerals.digits[i] = part(i);
  numerals.plus = part(10);
  numerals.minus = part(11);
  return numerals;
}

}  // namespace ui::theme
