#pragma once

#include "engine/canvas/scroll_view.h"
#include "ui/theme/look.h"

namespace ui {

// Adds a vertical scroll view with a bar, which fills the parent. The caller sets its content.
engine::ScrollView& AddScrollView(engine::Object& parent);

// Returns how many columns of cards fit into the width.
int CardColumnsIn(float width, float cardWidth = theme::kColumnWidth);

// Adds a column that scrolls if it is longer than its parent. Its parts have the width that they request, and
// the height of their LayoutElement or text. Parts of the full width are cards: a wide window shows them in
// two columns, each below the shorter one. Any other part begins a new line, and a part at the end of the
// column is centred.
engine::Object& AddScrollColumn(engine::Object& parent);

}  // namespace ui
