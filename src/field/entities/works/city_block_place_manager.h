#pragma once

#include "field/entities/works/place_work.h"
#include "field/entities/works/work_registry.h"

namespace masterdata {
class Database;
}
namespace tiles {
struct Place;
}

namespace field {

// The registry of places. A place is shown on its city block, and is removed with it.
class CityBlockPlaceManager : public WorkRegistry<PlaceWork> {
 public:
  explicit CityBlockPlaceManager(const masterdata::Database& tables) : tables_(tables) {}

  engine::Event<const std::string& /*cityBlockUniqId*/, const PlaceWork&, bool /*withEffect*/> onActivation;
  PlaceWork* GetPlaceWork(std::string_view uniqId) const { return Find(uniqId); }

  // Add a place and the block on which it is shown, in any order. A block with several places shows the first
  // one.
  void AddPlace(const tiles::Place& place, int functionId);
  void AddCityBlock(const std::string& cityBlockUniqId, const std::string& placeUniqId, bool withEffect);
  void RemoveCityBlock(const std::string& cityBlockUniqId);

 private:
  const masterdata::Database& tables_;
  std::map<std::string, std::string> reservations_;  // place id → block that was added before the place
  std::map<std::string, std::string> placeOfBlock_;
};

}  // namespace field
