#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace masterdata {
class Database;
}

// What both passes of the mark-up need. Positions are byte offsets in UTF-8 that always lie between
// characters.
namespace ui::TextTagInternal {

// An invisible word joiner. It follows a bracket that isn't mark-up.
inline constexpr std::string_view kLiteral = "\u2060";

// Returns the master data with the rows that tags refer to, or null if the game has no texts yet.
const masterdata::Database* Tables();

// Whether there is a bracket at this position that may belong to a tag.
bool IsBracket(std::string_view text, std::size_t at, char bracket);

// A tag in a text: [name], [name:argument] or [/name].
struct Tag {
  // Parses the tag between two brackets. Line feeds in it are ignored.
  Tag(std::string_view text, std::size_t start, std::size_t end);
  // Finds the first [ and takes the text up to the next ] as the tag.
  static std::optional<Tag> Find(std::string_view text, std::size_t from);

  std::size_t start, end;  // positions of the brackets
  std::string name, argument;
  bool isEnd = false;
};

// Finds a mark such as "[CN]" in any letter case; npos when there is none.
std::size_t FindMark(std::string_view text, std::string_view mark, std::size_t from = 0);

// A tag that labels understand (<b> <i> <size=…> <color=…> and their ends). TakeRichText removes these tags
// from a line, so that it can be measured and changed. `position` is that in the complete line.
struct RichTextTag {
  std::size_t position;
  std::string text;
};
std::vector<RichTextTag> TakeRichText(std::string& line);

std::vector<std::string> SplitLines(std::string_view text);
std::string JoinLines(const std::vector<std::string>& lines);

}  // namespace ui::TextTagInternal
