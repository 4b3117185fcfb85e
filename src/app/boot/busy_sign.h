#pragma once

#include "engine/scene/object.h"

namespace app {

// Builds the turning wheel that the player sees while waiting. It appears after a short delay, so that quick
// answers don't show it.
void BuildBusySign(engine::Object& object);

}  // namespace app
