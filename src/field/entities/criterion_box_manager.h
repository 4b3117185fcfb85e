#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/geo/geo_point.h"
#include "framework/objects/singleton.h"

namespace field {

// Puts the boxes that the server has hidden onto their blocks, once some of the
// section around them is painted, and opens them when the block is.
class CriterionBoxManager : public framework::SingletonBehaviour<CriterionBoxManager> {
 public:
  // True when the box waits to hear of its section.
  bool AddToCityBlock(const std::string& cityBlockId, const std::string& sectionBlockId,
                      const engine::GeoPoint& location, int criterionBoxId);
  void AddSectionBlock(const std::string& sectionBlockId);
  void RemoveFromCityBlock(const std::string& cityBlockId);

  void OnStart() override;

 private:
  struct Box {
    std::string section;
    engine::GeoPoint location;
    int id;
  };
  void Put(const std::string& cityBlockId, const Box& box) const;
  void RemoveUnloaded();

  std::map<std::string, Box> m_Boxes;  // by block, shown or waiting
  std::set<std::string> m_SectionBlockHashSet;
};

}  // namespace field
