#pragma once

#include "engine/canvas/text.h"

namespace devtools {

// Words that can be read over everything, by day and at night: light ones on a dark sheet, their parent,
// which has neither place nor size yet.
engine::Text& AddPlate(engine::Object& parent, const std::string& name,
                       engine::TextAnchor anchor = engine::TextAnchor::MiddleLeft);
engine::Rect& SheetOf(const engine::Text& plate);

}  // namespace devtools
