#pragma once

#include <cstdint>

namespace tiles {

// The colour of water in the pictures of the drawn map, wherever it isn't shallow. What is drawn beside them
// goes on with it.
inline constexpr std::uint32_t kOpenWater = 0x6AB0D2;
// Where it is shallowest, and how far from there it is open, in parts of a picture's side.
inline constexpr std::uint32_t kShore = 0xB8DDEB;
inline constexpr float kShallows = 8 / 256.f;

}  // namespace tiles
