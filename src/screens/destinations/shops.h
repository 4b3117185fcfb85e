#pragma once

#include "network/records/blocks.h"

namespace screens {

struct WalkStoneShop {
  static constexpr char kName[] = "WalkStoneShop";
};

// The shop for items and services, such as a random paint or more notes.
struct ConvenientFunction {
  static constexpr char kName[] = "ConvenientFunction";
  enum class Objective { None, Deals, Convenient, Note };
  Objective objective = Objective::None;                         // the part of the shop to show first
  std::optional<network::records::Block::Random> randomPlace{};  // a new random place, to show on the map
};

}  // namespace screens
