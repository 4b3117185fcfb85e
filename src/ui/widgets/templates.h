#pragma once

#include "ui/widgets/link_button.h"
#include "ui/widgets/scroll_point.h"
#include "ui/widgets/sort_filter.h"
#include "ui/widgets/switch.h"

namespace ui {

// Add widgets in the look of the theme. Each has its own size, and the caller places it.
Switch& AddSwitch(engine::Object& parent, std::string name);

// Adds a bar that shows the current one of several pages, and that can be dragged to change it.
ScrollPoint& AddScrollPoint(engine::Object& parent, std::string name, float width, int pages);

// A section of an accordion: a title, and entries that appear below it after a tap. Only one section is open
// at a time. With `slides`, the player can also slide the finger to an entry; don't use that in a ScrollView,
// which needs the drags.
struct LinkSection {
  std::string word;
  std::vector<std::string> entries;
};
LinkMenu& AddAccordion(engine::Object& parent, std::string name, const std::vector<LinkSection>& sections,
                       bool slides = false);

// Makes a panel with a column of choices, which covers the whole layer. ActivateButton shows a choice and
// sets its text; the others stay hidden. Open shows the panel.
SortFilter& MakeSortFilter(engine::Object& layer, int choices);

}  // namespace ui
