#pragma once

#include "ui/widgets/sort_filter.h"
#include "ui/widgets/switch.h"

namespace App::UI {

// How the widgets look. Like the parts of the theme, each has a size of its own and is placed by the caller.
Switch& AddSwitch(engine::Object& parent, std::string name);

// A panel with room for this many choices, one below the other, over the whole layer that it is made in.
// ActivateButton gives a choice its words; the others stay hidden. Open shows the panel.
SortFilter& MakeSortFilter(engine::Object& layer, int choices);

}  // namespace App::UI
