#pragma once

#include <map>
#include <vector>

#include "field/look/solids.h"

namespace field {

// The wrapped box, which holds what the player finds: on its block, beside the figure, and while it is
// opened.
constexpr int kWrappedBox = 600010001;

// Returns the models of the boxes with things for the player, by number. Each exists closed and opened.
std::map<int, std::vector<Solid>> Boxes();
constexpr int OpenedBox(int number) { return number + 500; }

// The wrapped box in two parts, so that it can be opened.
struct OpenableBox {
  std::span<const Solid> body;
  std::span<const Solid> lid;  // placed relative to the lid's place on the body
  float lidHeight;
};
OpenableBox WrappedBox();

}  // namespace field
