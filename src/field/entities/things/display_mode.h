#pragma once

namespace field {

// How the things on the field are shown, by the visual level of the map.
enum class DisplayMode { Off, Display2D, Display3D };

}  // namespace field
