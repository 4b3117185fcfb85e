#pragma once

#include "engine/canvas/layout_group.h"
#include "ui/theme/look.h"

namespace App::UI {

// A column in the middle of its parent, which it fills. It scrolls as soon as its parts need more room than
// there is. Parts are as wide as the column and as high as their layout asks for:
//   AddPart(column, "Photo", 240)
engine::Object& AddColumn(engine::Object& parent, float width = Theme::kColumnWidth,
                          float spacing = Theme::kGap);
// One whose parts the caller places itself.
engine::Object& AddPart(engine::Object& column, const char* name, float height);

}  // namespace App::UI
