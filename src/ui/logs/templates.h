#pragma once

#include "engine/scene/object.h"
#include "state/game/game_work.h"

namespace ui {

// Build the logs. Gains start at the lower left of the screen and move up, news starts at the upper left and
// moves down, and the counters slide in from the right.
void BuildAcquisitionLog(engine::Object& object, const state::GameWork& work);
void BuildInformationLog(engine::Object& object);

}  // namespace ui
