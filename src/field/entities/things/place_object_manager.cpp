#include "field/entities/things/place_object_manager.h"

#include "field/entities/works/city_block_place_manager.h"
#include "masterdata/tables/places.h"

namespace field {

void PlaceObjectManager::Activate(const PlaceWork& work, bool active, const glm::vec3& position,
                                  bool withEffect) {
  if (work.blockPlaceData == nullptr) return;
  const auto& data = *work.blockPlaceData;
  ThingObjectController& place = CreateIfNotExist(work.uniqId).block;
  place.Initialize(work.uniqId,
                   {.modelId = active ? data.prefabIdActive : data.prefabIdInactive,
                    .manners = {.turns = false, .makesRoom = false, .givesWay = true},
                    .takesTaps = false},
                   position);
  place.SetState(ThingState::Plain, !active);
  Join(place);
  if (withEffect) place.Appear();
}

void PlaceObjectManager::FollowRegistry() {
  auto* places = map_.places.get();
  if (places == nullptr) return;
  places->onActivation.Add(*this, [this](const std::string&, const PlaceWork& work, bool withEffect) {
    Activate(work, false, PlaceOf(map_, work.location), withEffect);
  });
  places->onDeactivation.Add(*this, [this](const std::string& uniqId) { Release(uniqId); });
}

}  // namespace field
