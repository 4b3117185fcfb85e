#pragma once

#include "engine/scene/engine.h"

namespace engine {

// Seconds since the start: in the game, whose time may stand still, and outside it.
inline double GameTime() { return Engine::Current().clock().time; }
inline double RealTime() { return Engine::Current().clock().realtime; }

}  // namespace engine
