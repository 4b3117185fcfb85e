#pragma once

#include "engine/scene/object.h"

namespace ui {

// The logs as they lie on the screen: gains rise from the lower left, news come down from the upper left, and
// the counters slide in at the right.
void BuildAcquisitionLog(engine::Object& object);
void BuildInformationLog(engine::Object& object);

}  // namespace ui
