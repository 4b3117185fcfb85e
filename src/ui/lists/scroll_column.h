#pragma once

#include "engine/canvas/scroll_view.h"

namespace ui {

// Fills the parent and scrolls upwards and downwards, with a bar at the side. Whoever calls it gives it its
// content.
engine::ScrollView& AddScrollView(engine::Object& parent);

// A column that scrolls once it is longer than its parent, for parts of different heights. They are as wide
// as they ask for, and as high as their LayoutElement or their words want them to be.
engine::Object& AddScrollColumn(engine::Object& parent);

}  // namespace ui
