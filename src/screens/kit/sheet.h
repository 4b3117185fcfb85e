#pragma once

#include "engine/canvas/rect.h"

namespace screens {

// Adds a sheet of paper at the lower edge of the room. Its height is `share` of the room's, plus `height`.
// Returns the column in the middle of the sheet, which doesn't become wider with the window.
engine::Object& AddSheet(engine::Object& room, float share, float height = 0);

inline constexpr float kSheetPartWidth = 468;
// Adds a part to a scrolling column, with margins at its sides.
engine::Object& AddSheetPart(engine::Object& column, const char* name, float height);
// Adds a group for parts that belong together. A wide window may show groups side by side.
engine::Object& AddSheetGroup(engine::Object& column, const char* name, float spacing);

}  // namespace screens
