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

// A place shows on its city block, and goes with it.
class CityBlockPlaceManager : public WorkRegistry<PlaceWork> {
 public:
  explicit CityBlockPlaceManager(const masterdata::Database& tables) : tables_(tables) {}

  engine::Event<const std::string& /*cityBlockUniqId*/, const PlaceWork&, bool /*withEffect*/> onActivation;
  PlaceWork* GetPlaceWork(std::string_view uniqId) const { return Find(uniqId); }

  // Place and block may come in any order. Of several places on a block, the first stays.
  void AddPlace(const tiles::Place& place, int functionId);
  void AddCityBlock(const std::string& cityBlockUniqId, const std::string& placeUniqId, bool withEffect);
  void RemoveCityBlock(const std::string& cityBlockUniqId);

 private:
  const masterdata::Database& tables_;
  std::map<std::string, std::string> reservations_;  // place → the block that waits for it
  std::map<std::string, std::string> placeOfBlock_;
};

}  // namespace field
