#pragma once

#include <string>
#include <vector>

#include "server/town/ground.h"

namespace town {

enum class Use { Homes, Shops, School, Park, Shrine };

// The ground between streets: what the player paints.
struct Block {
  int number = 0;  // in its section; those at sea are left out
  Ring cell;       // up to the middle of the streets around it; cells fill the section without gaps
  Ring lot;        // without the streets
  Vec anchor;
  Use use = Use::Homes;
};

// A piece of the town between four main roads, as far as it is land. It follows from its grid coordinates
// alone.
struct Section {
  int column = 0, row = 0;
  std::vector<Block> blocks;
};

// Adds the main road from a crossing to the next, without its end.
void AddRoad(int column, int row, int east, int north, Ring& ring);
Ring SectionOutline(int column, int row);
// What rivers leave of an area in the box. Beyond it, some is missing.
Rings WithoutRivers(const Rings& area, const Box& box);
Section MakeSection(int column, int row);

}  // namespace town
