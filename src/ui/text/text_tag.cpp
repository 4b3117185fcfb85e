#include "ui/text/text_tag.h"

#include "framework/text/placeholders.h"
#include "ui/text/application_tags.h"
#include "ui/text/block_tags.h"
#include "ui/text/tag.h"
#include "ui/text/word_wrap.h"

namespace ui::TextTag {

using namespace ui::TextTagInternal;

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
  int index = 0;
  for (const Value* value : {&value1, &value2, &value3}) {
    if (*value) text = framework::FillValue(std::move(text), index, **value);
    ++index;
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

}  // namespace ui::TextTag
