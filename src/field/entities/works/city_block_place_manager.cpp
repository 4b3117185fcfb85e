#include "field/entities/works/city_block_place_manager.h"

#include "masterdata/store/database.h"
#include "tiles/tile_data.h"

namespace field {

void CityBlockPlaceManager::AddPlace(const tiles::Place& place, int functionId) {
  auto& work = works_[place.id];
  if (work == nullptr) {
    work = std::make_unique<PlaceWork>();
    work->uniqId = place.id;
    work->name = place.name;
    work->functionId = functionId;
    work->location = place.point;
    work->blockPlaceData = tables_.GetBlockPlaceData(functionId);
  }
  if (const auto waiting = reservations_.extract(place.id))
    onActivation.Raise(waiting.mapped(), *work, false);
}

void CityBlockPlaceManager::AddCityBlock(const std::string& cityBlockUniqId, const std::string& placeUniqId,
                                         bool withEffect) {
  const auto [link, isNew] = placeOfBlock_.try_emplace(cityBlockUniqId, placeUniqId);
  if (!isNew && link->second != placeUniqId) return;
  if (const PlaceWork* work = Find(placeUniqId)) {
    onActivation.Raise(cityBlockUniqId, *work, withEffect);
  } else {
    reservations_.try_emplace(placeUniqId, cityBlockUniqId);
  }
}

void CityBlockPlaceManager::RemoveCityBlock(const std::string& cityBlockUniqId) {
  const auto link = placeOfBlock_.extract(cityBlockUniqId);
  if (!link) return;
  const std::string& place = link.mapped();
  reservations_.erase(place);
  if (works_.erase(place) > 0) onDeactivation.Raise(place);
}

}  // namespace field
