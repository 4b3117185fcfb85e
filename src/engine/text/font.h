#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace engine {

// A glyph's coverage, row by row from the top.
struct GlyphPicture {
  int width = 0, height = 0;
  int left = 0, top = 0;  // of the upper left corner from the pen, y up
  std::vector<std::uint8_t> alpha;
};

// One character after shaping, in pixels. Of several that melt into one glyph the first has it, the others
// are empty and take no room.
struct ShapedCharacter {
  std::uint32_t glyph = 0;
  float advance = 0;
  float x = 0, y = 0;  // of the glyph from the pen
  bool empty = true;
};

// Where the shapes of characters come from: the fonts of the machine, or boxes where it has none.
class Font {
 public:
  virtual ~Font() = default;
  // Found on first use.
  static Font& Current();
  // Sets the font, for tests; null goes back to that of the machine.
  static void Use(std::shared_ptr<Font> font);
  // Rises with Use: what was drawn before belongs to another font.
  static int generation();

  // `result` is as long as the text.
  virtual void Shape(std::u32string_view text, int pixels, bool bold, std::span<ShapedCharacter> result) = 0;
  virtual GlyphPicture Draw(std::uint32_t glyph, int pixels, bool bold) = 0;
};

// The font of the machine, or null where there is none. Throws nothing.
std::shared_ptr<Font> OpenSystemFont();

// Every character is a box of the same width, in parts of the font size.
class BoxFont : public Font {
 public:
  explicit BoxFont(float width = 1) : width_(width) {}
  void Shape(std::u32string_view text, int pixels, bool bold, std::span<ShapedCharacter> result) override;
  GlyphPicture Draw(std::uint32_t glyph, int pixels, bool bold) override;

 private:
  float width_;
};

}  // namespace engine
