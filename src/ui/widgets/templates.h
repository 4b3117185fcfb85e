#pragma once

#include "ui/widgets/link_button.h"
#include "ui/widgets/scroll_point.h"
#include "ui/widgets/sort_filter.h"
#include "ui/widgets/switch.h"

namespace ui {

// How the widgets look. Like the parts of the theme, each has a size of its own and is placed by the caller.
Switch& AddSwitch(engine::Object& parent, std::string name);

// The place among several pages, for the finger too.
ScrollPoint& AddScrollPoint(engine::Object& parent, std::string name, float width, int pages);

// Sections below each other, of which at most one shows its entries. As high as they need, from the upper
// edge. A list of many goes into a ScrollView, one that `slides` doesn't: it opens under the finger.
struct LinkSection {
  std::string word;
  std::vector<std::string> entries;
};
LinkMenu& AddAccordion(engine::Object& parent, std::string name, const std::vector<LinkSection>& sections,
                       bool slides = false);

// A panel with room for this many choices, one below the other, over the whole layer that it is made in.
// ActivateButton gives a choice its words; the others stay hidden. Open shows the panel.
SortFilter& MakeSortFilter(engine::Object& layer, int choices);

}  // namespace ui
