#pragma once

#include <map>
#include <string>

#include "engine/geo/geo_point.h"
#include "engine/scene/object.h"

namespace state {
class Game;
}

namespace field {

class CityBlock;
struct Map;

// Shows the boxes that the server has hidden on blocks, once a part of the section around them is painted.
// Opens a box when its block is painted.
class CriterionBoxManager : public engine::Component {
 public:
  CriterionBoxManager(const Map& map, const state::Game& game) : map_(map), game_(game) {}

  bool HasBox(const std::string& cityBlockId) const;  // whether the block has a visible box

  void OnStart() override;

 private:
  struct Box {
    std::string section;
    engine::GeoPoint location;
    int id;
    bool isNew;  // appears with an effect, unlike a box that was there when its tile was loaded
    bool isShown = false;
  };
  void AddToCityBlock(const CityBlock& block, int criterionBoxId, bool isNew);
  void AddSectionBlock(const std::string& sectionBlockId);
  void RemoveFromCityBlock(const std::string& cityBlockId);
  void Put(const std::string& cityBlockId, Box& box) const;
  void TakeAway(const std::string& cityBlockId) const;
  void RemoveUnloaded();

  const Map& map_;
  const state::Game& game_;
  std::map<std::string, Box> boxes_;  // keyed by block id; includes boxes that aren't shown yet
};

}  // namespace field
