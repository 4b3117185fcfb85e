/*
 * Converts colours from text to floats and from floats to the packed form of vertices. ParseColour
 * looks up a name or gathers hex digits, both as a number with red in the highest byte, which
 * FromRgba splits into channels. PackColour puts red in the lowest byte, so its numbers can't be
 * compared with those in kNames.
 */
#include "engine/text/colour.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

namespace {

constexpr std::pair<std::string_view, std::uint32_t> kNames[] = {
    {"aqua", 0x00ffffff},    {"black", 0x000000ff},    {"blue", 0x0000ffff},      {"brown", 0xa52a2aff},
    {"cyan", 0x00ffffff},    {"darkblue", 0x0000a0ff}, {"fuchsia", 0xff00ffff},   {"green", 0x008000ff},
    {"grey", 0x808080ff},    {"gray", 0x808080ff},     {"lightblue", 0xadd8e6ff}, {"lime", 0x00ff00ff},
    {"magenta", 0xff00ffff}, {"maroon", 0x800000ff},   {"navy", 0x000080ff},      {"olive", 0x808000ff},
    {"orange", 0xffa500ff},  {"purple", 0x800080ff},   {"red", 0xff0000ff},       {"silver", 0xc0c0c0ff},
    {"teal", 0x008080ff},    {"white", 0xffffffff},    {"yellow", 0xffff00ff},
};

int HexDigit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  // This bit turns A to F into a to f, and brings no other character into that range.
  c |= 0x20;
  return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}

Colour FromRgba(std::uint32_t c) { return Colour(c >> 24, c >> 16 & 0xFF, c >> 8 & 0xFF, c & 0xFF) / 255.f; }

}  // namespace

std::optional<Colour> ParseColour(std::string_view text) {
  if (!text.starts_with('#')) {
    const auto same = [&](const auto& named) {
      // Only `text` is lowered, so the names in kNames must be in lower case.
      return std::ranges::equal(named.first, text, {}, {},
                                [](char c) { return c >= 'A' && c <= 'Z' ? c | 0x20 : c; });
    };
    const auto found = std::ranges::find_if(kNames, same);
    if (found == std::end(kNames)) return std::nullopt;
    return FromRgba(found->second);
  }
  text.remove_prefix(1);
  const bool isShort = text.size() == 3 || text.size() == 4;
  if (!isShort && text.size() != 6 && text.size() != 8) return std::nullopt;
  std::uint32_t rgba = 0;
  for (char c : text) {
    const int digit = HexDigit(c);
    if (digit < 0) return std::nullopt;
    // A short digit counts twice, as F * 17 is FF: #F80 becomes FF8800, and then FF8800FF with the
    // alpha below.
    rgba = isShort ? rgba << 8 | digit * 17 : rgba << 4 | digit;
  }
  if (text.size() == 3 || text.size() == 6) rgba = rgba << 8 | 0xFF;
  return FromRgba(rgba);
}

std::uint32_t PackColour(const Colour& colour) {
  std::uint32_t packed = 0;
  for (int i = 0; i < 4; ++i) {
    // Without the clamp, 1.2 would give 306, which needs nine bits and would spill into the next
    // channel.
    packed |= static_cast<std::uint32_t>(std::lround(std::clamp(colour[i], 0.f, 1.f) * 255)) << 8 * i;
  }
  return packed;
}

}  // namespace engine
