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

// Puts the boxes that the server has hidden onto their blocks, once some of the
// section around them is painted, and opens them when the block is.
class CriterionBoxManager : public engine::Component {
 public:
  CriterionBoxManager(const Map& map, const state::Game& game) : map_(map), game_(game) {}

  bool HasBox(const std::string& cityBlockId) const;  // that can be seen

  void OnStart() override;

 private:
  struct Box {
    std::string section;
    engine::GeoPoint location;
    int id;
    bool isNew;  // comes up before the player's eyes, rather than with its tile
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
  std::map<std::string, Box> boxes_;  // by block, shown or waiting
};

}  // namespace field
