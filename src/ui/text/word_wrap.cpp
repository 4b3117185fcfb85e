#include "ui/text/word_wrap.h"

#include "ui/text/tag.h"

namespace ui::TextTagInternal {

namespace {

// Removes the break marks and returns their positions in the remaining text.
std::vector<std::size_t> TakeBreakMarks(std::string& text) {
  std::vector<std::size_t> marks;
  for (std::size_t at = 0; (at = FindMark(text, kBreakMark, at)) != text.npos;) {
    text.erase(at, kBreakMark.size());
    marks.push_back(at);
  }
  return marks;
}

// Returns the length of the longest beginning that fits, without cutting a character. Uses a binary search,
// because each measurement lays the text out.
std::size_t LongestFit(std::string_view text, const LabelRuler& label) {
  std::vector<std::size_t> ends{0};
  for (std::size_t i = 1; i <= text.size(); ++i) {
    const bool withinCharacter = i < text.size() && (text[i] & 0xC0) == 0x80;
    if (!withinCharacter) ends.push_back(i);
  }
  std::size_t fits = 0, tooLong = ends.size();
  while (tooLong - fits > 1) {
    const std::size_t middle = (fits + tooLong) / 2;
    (label.Width(text.substr(0, ends[middle])) <= label.room ? fits : tooLong) = middle;
  }
  return ends[fits];
}

// Returns the first break mark after the start of a line, or `lineStart` if the line doesn't start at a mark.
std::size_t NextMark(const std::vector<std::size_t>& marks, std::size_t lineStart) {
  std::size_t from = 0;
  for (const std::size_t mark : marks) {
    if (from == lineStart) return mark;
    from = mark;
  }
  return lineStart;
}

std::vector<std::string> Cut(std::string_view line, const std::vector<std::size_t>& marks,
                             const LabelRuler& label) {
  std::vector<std::string> lines;
  std::size_t start = 0;
  while (label.Width(line.substr(start)) > label.room) {
    std::size_t length = LongestFit(line.substr(start), label);
    if (length == 0) break;  // not even one character fits: keeps the rest in one line
    const std::size_t mark = NextMark(marks, start);
    if (mark > start && mark < start + length) length = mark - start;
    lines.emplace_back(line.substr(start, length));
    start += length;
  }
  lines.emplace_back(line.substr(start));
  return lines;
}

// Puts the tags back into the lines. A tag between two lines goes to the end of the first one.
void PutBack(std::vector<std::string>& lines, const std::vector<RichTextTag>& tags) {
  auto line = lines.begin();
  std::size_t start = 0;
  for (const RichTextTag& tag : tags) {
    while (start + line->size() < tag.position) start += (line++)->size();
    line->insert(tag.position - start, tag.text);
  }
}

}  // namespace

std::string RemoveBreakMarks(std::string text) {
  TakeBreakMarks(text);
  return text;
}

std::string WrapAtMarks(const std::string& text, const LabelRuler& label) {
  if (FindMark(text, kBreakMark) == text.npos) return text;
  if (label.followsText) return RemoveBreakMarks(text);
  std::vector<std::string> result;
  for (std::string& line : SplitLines(text)) {
    std::string whole = RemoveBreakMarks(line);
    const auto tags = TakeRichText(whole);
    TakeRichText(line);
    const auto marks = TakeBreakMarks(line);
    auto lines = Cut(line, marks, label);
    PutBack(lines, tags);
    result.insert(result.end(), lines.begin(), lines.end());
  }
  return JoinLines(result);
}

}  // namespace ui::TextTagInternal
