#pragma once

namespace field {

// How things on the map are shown, depending on its visual level.
enum class DisplayMode { Off, Display2D, Display3D };

// Lively: the player can do something here now. Pale: there is nothing to do here at the moment. Done: the
// player has done it for today.
enum class ThingState { Plain, Lively, Pale, Done };

}  // namespace field
