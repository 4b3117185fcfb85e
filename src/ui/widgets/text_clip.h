#pragma once

#include <string>
#include <string_view>

#include "engine/text/text_measure.h"

namespace ui {

// As much of a text as fits the width of a label on one line, with a tail where something is missing. A text
// of which not even one character fits comes back whole.
std::string ClipString(const engine::TextMeasure& label, std::string_view text, std::string_view tail = "…");

}  // namespace ui
