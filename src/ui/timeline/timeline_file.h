#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "ui/timeline/timeline_controller.h"

namespace ui {

// Something that happens in a timeline: a line of assets/timelines.tsv, where each column is explained.
struct TimelineCue {
  std::string timeline, track, name;
  float start = 0, end = 0;
};
BOOST_DESCRIBE_STRUCT(TimelineCue, (), (timeline, track, name, start, end))

// Throws masterdata::TableError, which names the line.
std::vector<TimelineCue> ReadTimelines(std::string_view text);

// Adds a controller that plays a timeline of the game's file, with the sounds and the motions that it names:
// TweenGroups below the object. Where the file says nothing of it, it has no blocks.
TimelineController& AddTimeline(engine::Object& object, std::string_view timeline);

}  // namespace ui
