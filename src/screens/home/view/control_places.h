#pragma once

#include "engine/scene/component.h"

namespace screens {

// Tells where the controls on and below its object are, so that no name on the map slides under them.
class ControlPlaces : public engine::Component {
 public:
  void OnLateUpdate() override;
  void OnDisable() override;
};

}  // namespace screens
