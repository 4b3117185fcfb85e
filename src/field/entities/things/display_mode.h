#pragma once

namespace field {

// How things on the map are shown, depending on its visual level.
enum class DisplayMode { Off, Display2D, Display3D };

}  // namespace field
