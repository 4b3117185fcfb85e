#pragma once

#include "engine/canvas/scroll_view.h"

namespace ui {

// Rows that tell clicks and drags apart by themselves (TouchReceiver) pass their drags on to the view that
// they lie in. Plain buttons leave them to it anyway.
void ForwardDrags(const engine::Object& rows, engine::ScrollView& view);

}  // namespace ui
