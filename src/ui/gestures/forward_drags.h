#pragma once

#include "engine/canvas/scroll_view.h"

namespace ui {

// Lets the view scroll when a drag begins on one of its rows. Rows with a TouchReceiver take the drags, so
// they must pass them on; plain buttons don't take them.
void ForwardDrags(const engine::Object& rows, engine::ScrollView& view);

}  // namespace ui
