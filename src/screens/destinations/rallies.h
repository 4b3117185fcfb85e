#pragma once

#include <memory>

namespace field {
struct SpotWork;
}

namespace screens {

class StampRallyWork;
using SpotRef = std::shared_ptr<field::SpotWork>;

enum class StampRallyCategory { All, InProgress, Complete };  // the tabs of the list of rallies
enum class StampRallySort { Default, Name };
enum class StampRallySpotSort { Default, Distance };

struct StampRallySpots {
  static constexpr char kName[] = "StampRallySpots";
  std::shared_ptr<StampRallyWork> rally{};
  bool isFreeCamera = false;
  StampRallySpotSort sort = StampRallySpotSort::Default;
  float place = 0;  // scroll position of the list
};

// The list of rallies. The way from Home to the spots of a rally, and back, leads through this screen: with
// `passOn`, it only passes on its parameters, and stays invisible.
struct StampRally {
  static constexpr char kName[] = "StampRally";
  enum class PassOn { Nothing, ToMap, ToSpots };
  PassOn passOn = PassOn::Nothing;
  StampRallySpots spots{};
  SpotRef spot{};  // the spot to show on the map; null: all spots
  bool isFreeCamera = false;
  StampRallyCategory category = StampRallyCategory::All;
  StampRallySort sort = StampRallySort::Default;
  float place = 0;  // scroll position of the list
};

}  // namespace screens
