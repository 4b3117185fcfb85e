#pragma once

#include "network/records/blocks.h"

namespace screens {

// The screen with all boxes that the player has found.
struct TreasureBoxOpening {
  static constexpr char kName[] = "TreasureBoxOpening";
};

// The screen with the box of the random paint.
struct GachaBoxOpening {
  static constexpr char kName[] = "GachaBoxOpening";
  std::optional<network::records::Block::Random> place{};  // the random place that comes out of the box
};

}  // namespace screens
