#pragma once

#include <cstdint>

namespace tiles {

// The colour of water in the pictures of the drawn map, wherever it isn't shallow. What is drawn beside them
// goes on with it.
inline constexpr std::uint32_t kOpenWater = 0x6AB0D2;

}  // namespace tiles
