#pragma once

namespace wiring {

// Items that a player can carry, by their ids in the tables.
inline constexpr int kCandy = 500001000, kBigCandy = 500001001, kPaint = 500001002, kKit = 500001003,
                     kCloth = 500002000, kAcorn = 500004000, kPebble = 500004001;

}  // namespace wiring
