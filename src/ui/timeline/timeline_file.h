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

// Parses the text of assets/timelines.tsv. Throws masterdata::TableError, which names the wrong line.
std::vector<TimelineCue> ReadTimelines(std::string_view text);

// Adds a controller that plays a timeline of assets/timelines.tsv, with the sounds and motions that it names.
// The motions are TweenGroups below the object.
TimelineController& AddTimeline(engine::Object& object, std::string_view timeline);

}  // namespace ui
