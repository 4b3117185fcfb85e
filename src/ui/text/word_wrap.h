#pragma once

#include <string>

#include "ui/text/label_ruler.h"

namespace ui::TextTagInternal {

// Marks a place where a line may end, as Japanese has no spaces for that.
inline constexpr std::string_view kBreakMark = "[RR]";

std::string RemoveBreakMarks(std::string text);

// Breaks the lines of a text with break marks so that each fits the label, at a mark if possible, and removes
// the marks.
std::string WrapAtMarks(const std::string& text, const LabelRuler& label);

}  // namespace ui::TextTagInternal
