#include "ui/text/block_tags.h"

#include <cmath>

#include "ui/text/tag.h"
#include "ui/text/word_wrap.h"

namespace ui::TextTagInternal {

namespace {

struct Block {
  std::string_view name, start, end;
  float alignment;  // 0 left, ½ centre, 1 right
};
constexpr Block kBlocks[] = {{"CN", "[CN]", "[/CN]", .5f}, {"RT", "[RT]", "[/RT]", 1}};

// Puts each block on separate lines.
void BreakAround(std::string& text, const Block& block) {
  for (std::size_t at = 0; (at = FindMark(text, block.start, at)) != text.npos; at += block.start.size()) {
    if (at > 0 && text[at - 1] != '\n') text.insert(at++, 1, '\n');
  }
  for (std::size_t at = 0; (at = FindMark(text, block.end, at)) != text.npos;) {
    at += block.end.size();
    if (at < text.size() && text[at] != '\n') text.insert(at, 1, '\n');
  }
}

std::string Align(std::string line, const Block& block, const LabelRuler& label) {
  const auto tags = TakeRichText(line);
  std::size_t before = 0;
  const float free = label.room - label.Width(line);
  if (free > 0 && label.space > 0) {
    const std::size_t spaces =
        block.alignment == 1 ? std::trunc(free / label.space) : std::round(free * .5f / label.space);
    if (label.alignment < block.alignment) before = spaces;
    line.insert(before > 0 ? 0 : line.size(), spaces, ' ');
  }
  for (const RichTextTag& tag : tags) line.insert(before + tag.position, tag.text);
  return line;
}

std::string Align(std::string_view content, const Block& block, const LabelRuler& label) {
  if (label.alignment == block.alignment) return std::string(content);
  auto lines = SplitLines(content);
  for (std::string& line : lines) line = Align(std::move(line), block, label);
  return JoinLines(lines);
}

}  // namespace

std::string ReplaceBlockTags(std::string text, const LabelRuler& label) {
  const auto holds = [&text](std::string_view mark) { return FindMark(text, mark) != text.npos; };
  if (!holds(kBlocks[0].start) && !holds(kBlocks[1].start) && !holds(kBreakMark)) return text;
  std::erase(text, '\r');
  for (const Block& block : kBlocks) BreakAround(text, block);
  text = WrapAtMarks(text, label);

  // An end tag closes only the innermost open tag. If the names differ, the blocks around it stay as they
  // are.
  std::vector<Tag> open;
  std::size_t at = 0;
  while (const auto tag = Tag::Find(text, at)) {
    at = tag->end + 1;
    if (!tag->isEnd || open.empty() || open.back().name != tag->name) {
      open.push_back(*tag);
      continue;
    }
    const Tag start = open.back();
    open.pop_back();
    for (const Block& block : kBlocks) {
      if (block.name != tag->name) continue;
      const std::size_t from = start.end + 1;
      const std::string content = Align(std::string_view(text).substr(from, tag->start - from), block, label);
      text.replace(start.start, at - start.start, content);
      at = start.start + content.size();
      break;
    }
  }
  return text;
}

}  // namespace ui::TextTagInternal
