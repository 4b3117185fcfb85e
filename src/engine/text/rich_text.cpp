/*
 * Turns tags in a text into styles of its characters. FindTags looks for each '<', lets ReadTag
 * check what follows and pairs openings with ends by a stack. ReadRichText then marks the tags as
 * markup and applies each style from the opening tag to its partner. The lists of tags are static
 * to reuse their memory, so two threads must not call this at once.
 */
#include "engine/text/rich_text.h"

#include <charconv>
#include <optional>

#include "engine/unicode/utf8.h"

namespace engine {

namespace {

// The order must match kTagNames, because ReadTag casts an index of that array to a Style.
enum class Style { Bold, Italic, Size, Colour };

struct Tag {
  Style style;
  bool ends = false;
  std::size_t first = 0, end = 0;  // range of characters from '<' to '>'
  float size = 0;
  Colour colour{1};
  std::size_t partner = 0;  // for an opening tag: where its closing tag begins; 0: none
};

constexpr std::u32string_view kTagNames[] = {U"b", U"i", U"size", U"color"};
constexpr std::size_t kLongestTag = 64;

bool SameLetters(std::u32string_view a, std::u32string_view lower) {
  return std::equal(a.begin(), a.end(), lower.begin(), lower.end(),
                    [](char32_t x, char32_t y) { return (x >= U'A' && x <= U'Z' ? x + 32 : x) == y; });
}

std::optional<Tag> ReadTag(std::u32string_view text, std::size_t first) {
  // The search for '>' stops after kLongestTag characters, so a lone '<' in a long text costs
  // little.
  const std::size_t close = text.substr(0, first + kLongestTag).find(U'>', first);
  if (close == text.npos) return std::nullopt;
  Tag tag{.style = {}, .first = first, .end = close + 1};
  std::u32string_view body = text.substr(first + 1, close - first - 1);
  tag.ends = body.starts_with(U'/');
  if (tag.ends) body.remove_prefix(1);
  const std::size_t equals = body.find(U'=');
  const std::string value = equals == body.npos ? "" : EncodeUtf8(body.substr(equals + 1));
  for (std::size_t i = 0; i < std::size(kTagNames); ++i) {
    if (!SameLetters(body.substr(0, equals), kTagNames[i])) continue;
    tag.style = static_cast<Style>(i);
    if (tag.ends || tag.style == Style::Bold || tag.style == Style::Italic) {
      // These tags take no value: <b=1> and </size=3> remain text.
      return value.empty() ? std::optional(tag) : std::nullopt;
    }
    if (tag.style == Style::Size) {
      const auto read = std::from_chars(value.data(), value.data() + value.size(), tag.size);
      // Written this way round, the check also rejects NaN, which from_chars can read.
      if (read.ec != std::errc() || !(tag.size > 0)) return std::nullopt;
    } else {
      const auto colour = ParseColour(value);
      if (!colour) return std::nullopt;
      tag.colour = *colour;
    }
    return tag;
  }
  return std::nullopt;
}

// Finds the tags that have a counterpart, in order.
void FindTags(std::u32string_view text, std::vector<Tag>& tags) {
  tags.clear();
  static std::vector<std::size_t> open;
  open.clear();
  for (std::size_t at = text.find(U'<'); at != text.npos; at = text.find(U'<', at + 1)) {
    auto tag = ReadTag(text, at);
    // The search goes on right after this '<', so in "<<b>" the second one can still begin a tag.
    if (!tag) continue;
    if (!tag->ends) {
      // The stack holds indices, as pointers would break when `tags` grows.
      open.push_back(tags.size());
      tags.push_back(*tag);
    } else if (!open.empty() && tags[open.back()].style == tag->style) {
      // An end counts only for the innermost open tag. In <b><i>x</b>, the end meets <i> and
      // remains text, and both openings are erased below for lack of a partner.
      tags[open.back()].partner = at;
      open.pop_back();
      tags.push_back(*tag);
    } else {
      continue;
    }
    // The loop adds 1, so the search goes on right behind the '>'.
    at = tag->end - 1;
  }
  std::erase_if(tags, [](const Tag& t) { return !t.ends && t.partner == 0; });
}

}  // namespace

void ReadRichText(std::u32string_view text, std::vector<LaidOutCharacter>& characters,
                  std::vector<float>& sizes) {
  static std::vector<Tag> tags;
  FindTags(text, tags);
  for (const Tag& tag : tags) {
    // Both vectors need an entry for each character of the text. A closing tag has partner 0, so
    // it only marks itself here and the next loop doesn't run.
    for (std::size_t i = tag.first; i < tag.end; ++i) characters[i].markup = true;
    // Inner tags come later and so win.
    for (std::size_t i = tag.end; i < tag.partner; ++i) {
      LaidOutCharacter& c = characters[i];
      switch (tag.style) {
        case Style::Bold:
          c.bold = true;
          break;
        case Style::Italic:
          c.italic = true;
          break;
        case Style::Size:
          sizes[i] = tag.size;
          break;
        case Style::Colour:
          c.coloured = true;
          c.colour = tag.colour;
          break;
      }
    }
  }
}

}  // namespace engine
