#pragma once

#include "screens/destinations/home.h"

namespace screens {

enum class StampRallyCategory { All, InProgress, Complete };  // the tabs
enum class StampRallySort { Default, Name };
enum class StampRallySpotSort { Default, Distance };

// Home reaches the spots of a rally through the list of rallies, and the spots reach Home: then it only
// passes on what it was given, and is never seen.
struct StampRally {
  static constexpr char kName[] = "StampRally";
  enum class PassOn { Nothing, ToMap, ToSpots };
  PassOn passOn = PassOn::Nothing;
  std::shared_ptr<StampRallyWork> rally{};
  SpotRef spot{};  // on the map; none: all
  bool isFreeCamera = false;
  StampRallyCategory category = StampRallyCategory::All;
  StampRallySort sort = StampRallySort::Default;
  float place = 0;  // in the list
};

struct StampRallySpots {
  static constexpr char kName[] = "StampRallySpots";
  std::shared_ptr<StampRallyWork> rally{};
  bool isFreeCamera = false;
  StampRallySpotSort sort = StampRallySpotSort::Default;
  float place = 0;  // in the list
};

}  // namespace screens
