#include "ui/text/tag.h"

#include <algorithm>
#include <cctype>

#include "ui/text/localize_manager.h"

namespace ui::TextTagInternal {

const masterdata::Database* Tables() {
  const LocalizeManager* texts = LocalizeManager::instance();
  return texts != nullptr ? texts->m_Tables.get() : nullptr;
}

bool IsBracket(std::string_view text, std::size_t at, char bracket) {
  return text[at] == bracket && !text.substr(at + 1).starts_with(kLiteral);
}

Tag::Tag(std::string_view text, std::size_t start, std::size_t end) : start(start), end(end) {
  std::string content(text.substr(start + 1, end - start - 1));
  std::erase(content, '\n');
  isEnd = content.starts_with('/');
  const std::size_t colon = content.find(':');
  name = content.substr(isEnd, colon - isEnd);
  if (colon != content.npos) argument = content.substr(colon + 1, content.find(':', colon + 1) - colon - 1);
}

std::optional<Tag> Tag::Find(std::string_view text, std::size_t from) {
  while (from < text.size() && !IsBracket(text, from, '[')) ++from;
  std::size_t end = from;
  while (end < text.size() && !IsBracket(text, end, ']')) ++end;
  if (end >= text.size()) return std::nullopt;
  return Tag(text, from, end);
}

namespace {

bool SameLetter(unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); }

bool StartsWith(std::string_view text, std::string_view start) {
  return text.size() >= start.size() && std::ranges::equal(text.substr(0, start.size()), start, SameLetter);
}

// Returns the length of the tag at the beginning of a text, or 0 if there is none.
std::size_t RichTextLength(std::string_view text) {
  for (const char* whole : {"<b>", "<i>"}) {
    if (StartsWith(text, whole)) return 3;
  }
  for (const char* start : {"</", "<color=", "<size="}) {
    if (StartsWith(text, start)) return text.find('>') + 1;  // 0 if the tag has no end
  }
  return 0;
}

}  // namespace

std::size_t FindMark(std::string_view text, std::string_view mark, std::size_t from) {
  const auto begin = text.begin() + static_cast<std::ptrdiff_t>(std::min(from, text.size()));
  const auto found = std::search(begin, text.end(), mark.begin(), mark.end(), SameLetter);
  return found == text.end() ? text.npos : static_cast<std::size_t>(found - text.begin());
}

std::vector<RichTextTag> TakeRichText(std::string& line) {
  std::vector<RichTextTag> tags;
  std::string bare;
  for (std::size_t i = 0; i < line.size();) {
    if (const std::size_t length = RichTextLength(std::string_view(line).substr(i))) {
      tags.push_back({i, line.substr(i, length)});
      i += length;
    } else {
      bare += line[i++];
    }
  }
  line = std::move(bare);
  return tags;
}

std::vector<std::string> SplitLines(std::string_view text) {
  std::vector<std::string> lines;
  for (std::size_t from = 0; from <= text.size();) {
    const std::size_t end = std::min(text.find('\n', from), text.size());
    lines.emplace_back(text.substr(from, end - from));
    from = end + 1;
  }
  return lines;
}

std::string JoinLines(const std::vector<std::string>& lines) {
  std::string text = lines.front();
  for (std::size_t i = 1; i < lines.size(); ++i) (text += '\n') += lines[i];
  return text;
}

}  // namespace ui::TextTagInternal
