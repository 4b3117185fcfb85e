#pragma once

#include <string>

#include "engine/canvas/names.h"

namespace ui {

// Shows a text as it is, a long paragraph with a straight edge; or with its mark-up, where it has any.
void ShowPlain(engine::Text& label, const std::string& text);
void ShowMarkedUp(engine::Text& label, const std::string& text);

}  // namespace ui
