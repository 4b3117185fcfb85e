#pragma once

#include "field/entities/things/thing_manager.h"

namespace field {

// Shows treasure boxes. They can't be tapped; painting the block below opens them.
class TreasureBoxObjectManager : public ThingManager<> {
 public:
  using ThingManager::ThingManager;

  // Shows a box, which is turned by `degrees` from facing south. `withEffect` is for a box that is new on the
  // map.
  void Activate(const std::string& uniqId, int modelId, const glm::vec3& position, float degrees,
                bool withEffect);
  void SetOpen(const std::string& uniqId);

 protected:
  int GetParkedCapacity() const override { return 4; }
  std::string GetName() const override { return "TreasureBoxObject"; }
};

}  // namespace field
