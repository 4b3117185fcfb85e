#pragma once

#include <map>
#include <vector>

#include "field/look/solids.h"

namespace field {

// The boxes with things for the player, by their numbers, each closed and opened.
std::map<int, std::vector<Solid>> Boxes();
constexpr int OpenedBox(int number) { return number + 500; }

// The wrapped box in two parts, for whoever opens it.
struct OpenableBox {
  std::span<const Solid> body;
  std::span<const Solid> lid;  // from where it lies on the body
  float lidHeight;
};
OpenableBox WrappedBox();

}  // namespace field
