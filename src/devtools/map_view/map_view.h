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

// Written over the running game, as far as it is switched on: where the camera stands and how the player
// moves, and at each block near the middle its id, what it is for, and its state.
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
  framework::KalmanFilter pace_{1};  // of the player, in km/h: from step to step it trembles
};

MapView& CreateMapView(const field::Map& map, const masterdata::Database& tables);

}  // namespace devtools
