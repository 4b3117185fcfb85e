#pragma once

#include "devtools/wires/volume_wires.h"
#include "engine/canvas/names.h"
#include "field/blocks/city_block.h"
#include "framework/filters/kalman_filter.h"

namespace field {
struct Map;
}
namespace masterdata {
class Database;
}

namespace devtools {

// Writes the selected information over the running game: the position of the camera and the speed of the
// player, and the id, use and state of the blocks near the middle.
class MapView : public engine::Component {
 public:
  MapView(const field::Map& map, const masterdata::Database& tables) : map_(map), tables_(tables) {}

  // -- Parts of the template
  engine::Wired<engine::Text> m_Figures{"m_Figures"};
  engine::Wired<engine::Object> m_Labels{"m_Labels"};
  engine::Wired<VolumeWires> m_Wires{"m_Wires"};

  bool showsFigures = false, showsBlockIds = false, showsBlockStates = false;

  void OnLateUpdate() override;

 private:
  std::string Figures();
  void ShowBlocks();
  std::string WordsFor(const field::CityBlock& block) const;
  engine::Text& Label(std::size_t index);

  const field::Map& map_;
  const masterdata::Database& tables_;
  framework::KalmanFilter pace_{1};  // smooths the player's speed in km/h
};

MapView& CreateMapView(const field::Map& map, const masterdata::Database& tables);

}  // namespace devtools
