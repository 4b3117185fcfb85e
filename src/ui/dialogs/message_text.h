#pragma once

#include <string>

#include "engine/canvas/names.h"

namespace ui {

// Set the text of a label, either as it is or with its mark-up replaced. Long paragraphs are left-aligned.
void ShowPlain(engine::Text& label, const std::string& text);
void ShowMarkedUp(engine::Text& label, const std::string& text);

}  // namespace ui
