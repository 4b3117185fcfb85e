#pragma once

#include "engine/scene/object.h"

namespace app {

// The wheel that turns in the middle of the screen while the player has to wait.
void BuildBusySign(engine::Object& object);

}  // namespace app
