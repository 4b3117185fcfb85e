#pragma once

#include <cstdint>

namespace tiles {

// The colour of open water in the pictures of the drawn map. Water that is drawn beside these pictures has
// the same colour.
inline constexpr std::uint32_t kOpenWater = 0x6AB0D2;
// The colour of the shallowest water, and the distance from there to open water as a fraction of a picture's
// side.
inline constexpr std::uint32_t kShore = 0xB8DDEB;
inline constexpr float kShallows = 8 / 256.f;

}  // namespace tiles
