#pragma once

#include "engine/canvas/rect.h"

namespace screens {

// Paper over this share of the room, from below, and so much more. Above it one sees what the screen tells
// of. Gives the column in its middle, which a wide window doesn't stretch.
engine::Object& AddSheet(engine::Object& room, float share, float height = 0);

// A part of a scrolling column, with margins at its sides.
inline constexpr float kSheetPartWidth = 468;
engine::Object& AddSheetPart(engine::Object& column, const char* name, float height);
// Parts that belong together: in a column as wide as the window, groups are cards.
engine::Object& AddSheetGroup(engine::Object& column, const char* name, float spacing);

}  // namespace screens
