#pragma once

#include <string>

#include "engine/canvas/text.h"

namespace App::UI {

// Ends the lines of a Japanese text between phrases where the label is too narrow for them, so that no line
// begins with the rest of a word. Other texts stay as they are; they have spaces.
std::string WrapPhrases(const engine::TextMeasure& label, const std::string& text);

// As it is, in lines that fit the label; with its mark-up, where it has any.
void ShowPlain(engine::Text& label, const std::string& text);
void ShowMarkedUp(engine::Text& label, const std::string& text);

}  // namespace App::UI
