#pragma once

#include <string>
#include <string_view>

#include "engine/text/text_measure.h"

namespace ui {

// Returns as much of a text as fits into the width of a label on one line, with `tail` at the end if
// something is cut off. If not even one character fits, returns the whole text.
std::string ClipString(const engine::TextMeasure& label, std::string_view text, std::string_view tail = "…");

}  // namespace ui
