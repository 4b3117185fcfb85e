#pragma once

#include "network/records/blocks.h"

namespace screens {

struct WalkStoneShop {
  static constexpr char kName[] = "WalkStoneShop";
};

// The extras.
struct ConvenientFunction {
  static constexpr char kName[] = "ConvenientFunction";
  enum class Objective { None, Deals, Convenient, Note };
  Objective objective = Objective::None;                         // what the player comes for
  std::optional<network::records::Block::Random> randomPlace{};  // just drawn, to be shown on the map
};

}  // namespace screens
