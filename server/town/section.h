#pragma once

#include <string>
#include <vector>

#include "server/town/ground.h"

namespace town {

enum class Use { Homes, Shops, School, Park, Shrine };

// The ground between streets, which the player paints.
struct Block {
  int number = 0;  // number in its section; blocks at sea are skipped
  Ring cell;  // reaches to the middle of the surrounding streets, so that cells fill the section without gaps
  Ring lot;   // the cell without the streets
  Vec anchor;
  Use use = Use::Homes;
};

// The part of the town between four main roads, as far as it is land. It depends only on its grid
// coordinates.
struct Section {
  int column = 0, row = 0;
  std::vector<Block> blocks;
};

// Adds the points of the main road from a crossing to the next, without the last one.
void AddRoad(int column, int row, int east, int north, Ring& ring);
Ring SectionOutline(int column, int row);
// Removes the rivers from an area. The result is complete only inside the box.
Rings WithoutRivers(const Rings& area, const Box& box);
Section MakeSection(int column, int row);

}  // namespace town
