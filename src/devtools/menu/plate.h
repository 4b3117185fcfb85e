#pragma once

#include "engine/canvas/text.h"

namespace devtools {

// Adds light text on a dark sheet, readable over any background. The text's parent is the sheet; the caller
// sets its place and size.
engine::Text& AddPlate(engine::Object& parent, const std::string& name,
                       engine::TextAnchor anchor = engine::TextAnchor::MiddleLeft);
engine::Rect& SheetOf(const engine::Text& plate);

}  // namespace devtools
