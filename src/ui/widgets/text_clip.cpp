/*
 * Shortens a text from its end, one character at a time, until it fits together with the tail.
 */
#include "ui/widgets/text_clip.h"

namespace ui {

std::string ClipString(const engine::TextMeasure& label, std::string_view text, std::string_view tail) {
  const engine::TextSettings settings = label.Settings();
  const auto fits = [&](std::string_view line) { return label.Width(line, settings) <= label.rectWidth(); };
  std::string clipped(text);
  if (fits(clipped)) return clipped;
  for (std::size_t end = text.size(); end-- > 1;) {
    // In UTF-8, the bytes 10xxxxxx continue a character. A cut before one of them would leave a
    // broken character.
    const bool isWithinCharacter = (text[end] & 0xC0) == 0x80;
    if (isWithinCharacter) continue;
    clipped = std::string(text.substr(0, end)) + std::string(tail);
    if (fits(clipped)) return clipped;
  }
  return std::string(text);
}

}  // namespace ui
