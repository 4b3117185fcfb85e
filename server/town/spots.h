#pragma once

#include <string>
#include <vector>

#include "server/town/section.h"
#include "server/town/text.h"

namespace town {

// The kinds of spots, with their numbers in the table SpotKind.
enum SpotFixture {
  kSignpost = 1,
  kParkSpot = 2,
  kShrineSpot = 3,
  kStationSpot = 4,
  kShopSpot = 5,
  kViewpoint = 6,
  kPortSpot = 7,
  kGinkgoSpot = 8,
  kJizo = 9,
  kWell = 10,
  kStoneBridge = 11,
  kStreetClock = 12,
  kNoticeBoard = 13,
  kPostbox = 14
};

struct SpotFacts {
  std::string id;
  Text name, description;
  SpotFixture fixture;
  Place point;
  std::string greetings;        // kind of its greetings in the table SpotGreeting; empty: none
  int opens = -1, closes = -1;  // minutes of the day; -1: always open
  bool visiting = false;        // present for two weeks of every four
  std::string password = {};    // written at the spot, and needed to check in; empty: none is needed
};

// Returns the spots of a section: its parks, shrines, shops, station and port, and a few corners with a
// story.
std::vector<SpotFacts> SpotsOf(const Section& section);

}  // namespace town
