#pragma once

#include "field/entities/things/thing_manager.h"
#include "field/entities/works/place_work.h"

namespace field {

// Shows the facilities of the city blocks, in paler colours until they are active. They can't be tapped.
class PlaceObjectManager : public ThingManager<> {
 public:
  using ThingManager::ThingManager;

  void Activate(const PlaceWork& work, bool active, const glm::vec3& position, bool withEffect);
  void FollowRegistry() override;

 protected:
  int GetParkedCapacity() const override { return 32; }
  std::string GetName() const override { return "PlaceObject"; }
};

}  // namespace field
