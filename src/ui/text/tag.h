#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace masterdata {
class Database;
}

// What the passes of the mark-up share. Positions are bytes of UTF-8 that always lie between characters.
namespace ui::TextTagInternal {

// Stands behind a bracket that is no mark-up. It joins words, so it is never seen.
inline constexpr std::string_view kLiteral = "\u2060";

// With the rows that tags name; none before the game has its texts.
const masterdata::Database* Tables();

// A [ or ] that may belong to a tag.
bool IsBracket(std::string_view text, std::size_t at, char bracket);

// [name], [name:argument] or [/name].
struct Tag {
  // From its brackets. Line feeds within don't count.
  Tag(std::string_view text, std::size_t start, std::size_t end);
  // From the first [ to the next ].
  static std::optional<Tag> Find(std::string_view text, std::size_t from);

  std::size_t start, end;  // of the brackets
  std::string name, argument;
  bool isEnd = false;
};

// Finds a mark such as "[CN]" in any letter case; npos when there is none.
std::size_t FindMark(std::string_view text, std::string_view mark, std::size_t from = 0);

// The tags that labels understand (<b> <i> <size=…> <color=…> and ends), taken out of a line so that it can
// be measured and changed. Positions are those in the whole line.
struct RichTextTag {
  std::size_t position;
  std::string text;
};
std::vector<RichTextTag> TakeRichText(std::string& line);

std::vector<std::string> SplitLines(std::string_view text);
std::string JoinLines(const std::vector<std::string>& lines);

}  // namespace ui::TextTagInternal
