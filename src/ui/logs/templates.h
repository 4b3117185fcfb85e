#pragma once

#include "engine/scene/object.h"
#include "state/game/game_work.h"

namespace ui {

// The logs as they lie on the screen: gains rise from the lower left, news come down from the upper left, and
// the counters slide in at the right.
void BuildAcquisitionLog(engine::Object& object, const state::GameWork& work);
void BuildInformationLog(engine::Object& object);

}  // namespace ui
