#pragma once

#include "engine/scene/object.h"

namespace app {

// The wheel that turns while the player has to wait: one who has the answer within a moment sees nothing of
// it.
void BuildBusySign(engine::Object& object);

}  // namespace app
