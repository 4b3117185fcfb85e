#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace engine {

// A glyph's coverage, row by row from the top.
struct GlyphPicture {
  int width = 0, height = 0;
  int left = 0, top = 0;  // way from the pen to the upper left corner, y up
  std::vector<std::uint8_t> alpha;
};

// One character after shaping, in pixels. If several characters are joined to one glyph, the first one has
// it, and the others are empty and have no width.
struct ShapedCharacter {
  std::uint32_t glyph = 0;
  float advance = 0;
  float x = 0, y = 0;  // way from the pen to the glyph
  bool empty = true;
};

// Font provides the shapes of characters, from the fonts of the machine, or boxes if it has none.
class Font {
 public:
  virtual ~Font() = default;
  // Returns the font in use. By default, that is the machine's font, which is loaded on first use.
  static Font& Current();
  // Sets the font, for tests. Null restores the machine's font.
  static void Use(std::shared_ptr<Font> font);
  // Counts the calls of Use. After a change, all texts must be laid out again with the new font.
  static int generation();

  // Shapes a text. `result` must be as long as the text.
  virtual void Shape(std::u32string_view text, int pixels, bool bold, std::span<ShapedCharacter> result) = 0;
  virtual GlyphPicture Draw(std::uint32_t glyph, int pixels, bool bold) = 0;
};

// Returns the machine's font, or null if there is none. Never throws.
std::shared_ptr<Font> OpenSystemFont();

// A font that shows each character as a box. The width is relative to the font size.
class BoxFont : public Font {
 public:
  explicit BoxFont(float width = 1) : width_(width) {}
  void Shape(std::u32string_view text, int pixels, bool bold, std::span<ShapedCharacter> result) override;
  GlyphPicture Draw(std::uint32_t glyph, int pixels, bool bold) override;

 private:
  float width_;
};

}  // namespace engine
