#pragma once

#include "engine/canvas/scroll_view.h"
#include "ui/theme/look.h"

namespace ui {

// Fills the parent and scrolls upwards and downwards, with a bar at the side. Whoever calls it gives it its
// content.
engine::ScrollView& AddScrollView(engine::Object& parent);

// So many columns of cards fit beside each other.
int CardColumnsIn(float width, float cardWidth = theme::kColumnWidth);

// A column that scrolls once it is longer than its parent, for parts of different heights. They are as wide
// as they ask for, and as high as their LayoutElement or their words want them to be. Parts of the full width
// are cards: in a wide window, they stand in two columns, each below the shorter one. Whatever else is among
// them begins a new line; what ends the column stands in the middle.
engine::Object& AddScrollColumn(engine::Object& parent);

}  // namespace ui
