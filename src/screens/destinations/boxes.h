#pragma once

#include "network/records/blocks.h"

namespace screens {

// All boxes that the player has found.
struct TreasureBoxOpening {
  static constexpr char kName[] = "TreasureBoxOpening";
};

// The box of the random paint.
struct GachaBoxOpening {
  static constexpr char kName[] = "GachaBoxOpening";
  std::optional<network::records::Block::Random> place{};  // which lies in it
};

}  // namespace screens
