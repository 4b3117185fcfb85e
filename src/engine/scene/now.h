#pragma once

#include "engine/scene/engine.h"

namespace engine {

// GameTime returns the seconds of game time since the start; game time may stand still. RealTime returns the
// seconds of real time.
inline double GameTime() { return Engine::Current().clock().time; }
inline double RealTime() { return Engine::Current().clock().realtime; }

}  // namespace engine
