#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/geo/geo_point.h"
#include "engine/scene/object.h"
#include "field/loading/zoom_level_observer.h"
#include "tiles/tile_data.h"
#include "tiles/tile_map.h"

namespace save {
class Account;
}

namespace field {

struct Map;

// The names of lakes, from the street to the whole country. Tiles tell places on the water where a name may
// stand; each lake has it once, in the picture.
class LakeNames : public engine::Component {
 public:
  static constexpr int kLake = 7;  // the type of such places

  LakeNames(const Map& map, const save::Account& account) : map_(map), account_(account) {}

  void OnStart() override;
  void OnLateUpdate() override;

 private:
  struct Name {
    engine::GeoPoint place;
    ZoomLevelObserver::VisualLevel level;
  };

  const Map& map_;
  const save::Account& account_;
  tiles::TileMap<std::vector<tiles::Place>> tiles_;
  std::map<std::string, Name> names_;  // that have a label, by lake
};

}  // namespace field
