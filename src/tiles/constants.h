#pragma once

namespace tiles::Constants {

inline constexpr int TileResolution = 256;  // pixels along the side of a tile
inline constexpr int ZoomLevel = 16;  // a tile of this zoom is one unit wide in relative map coordinates
inline constexpr int ZoomLevelMin = 0;
inline constexpr int ZoomLevelMax = 17;
inline constexpr float PPConstA = 182.04444885253906f;  // zoom-16 tile widths per degree of longitude
inline constexpr float PPConstB = 5215.18896484375f;    // tile widths per ln((1 + sin φ) / (1 − sin φ))
inline constexpr float GameBaseSize = 500.f;            // world units per zoom-16 tile width

}  // namespace tiles::Constants
