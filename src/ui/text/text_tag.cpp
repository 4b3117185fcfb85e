#include "ui/text/text_tag.h"

#include "ui/text/application_tags.h"
#include "ui/text/block_tags.h"
#include "ui/text/tag.h"
#include "ui/text/word_wrap.h"

namespace App::UI::TextTag {

using namespace TextTagInternal;

std::string Replace(const std::string& text) {
  bool needsRichText = false;
  return ReplaceApplicationTags(text, needsRichText);
}

std::string Replace(engine::TextMeasure& label, const std::string& text) {
  if (text.find('[') == text.npos) return text;
  const LabelRuler ruler(label);
  bool needsRichText = false;
  std::string replaced = ReplaceApplicationTags(text, needsRichText);
  if (needsRichText) label.SetRichText(true);
  return ReplaceBlockTags(std::move(replaced), ruler);
}

std::string ReplaceValue(std::string text, const Value& value1, const Value& value2, const Value& value3) {
  const std::pair<std::string_view, const Value&> values[] = {
      {"[VALUE:0]", value1}, {"[VALUE:1]", value2}, {"[VALUE:2]", value3}};
  for (const auto& [mark, value] : values) {
    if (!value) continue;
    for (std::size_t at = 0; (at = text.find(mark, at)) != text.npos; at += value->size()) {
      text.replace(at, mark.size(), *value);
    }
  }
  return RemoveBreakMarks(std::move(text));
}

std::string Literal(std::string_view text) {
  std::string literal;
  for (const char c : text) {
    literal += c;
    if (c == '[' || c == ']' || c == '<') literal += kLiteral;
  }
  return literal;
}

std::string RemoveWordWrapTags(std::string text) { return RemoveBreakMarks(std::move(text)); }

}  // namespace App::UI::TextTag
