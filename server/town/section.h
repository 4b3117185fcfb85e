#pragma once

#include <string>
#include <vector>

#include "server/town/ground.h"

namespace town {

enum class Use { Homes, Shops, School, Park, Shrine };

// The ground between streets: what the player paints.
struct Block {
  Ring cell;  // up to the middle of the streets around it; cells fill the section without gaps
  Ring lot;   // without the streets
  Vec anchor;
  Use use = Use::Homes;
};

// A quarter of the town between four main roads. It follows from its grid coordinates alone.
struct Section {
  int column = 0, row = 0;
  Ring outline;
  Vec anchor;
  std::vector<Block> blocks;
};

Ring SectionOutline(int column, int row);
Section MakeSection(int column, int row);

}  // namespace town
