#pragma once

#include "engine/scene/component.h"

namespace field {
struct Map;
}

namespace screens {

// Tells where the controls on and below its object are, and the sign and words of a celebration, so that no
// name on the map slides under them. It stays so while another screen is open: else names would lie there at
// first when the map comes back.
class ControlPlaces : public engine::Component {
 public:
  explicit ControlPlaces(const field::Map& map) : map_(map) {}

  void OnLateUpdate() override;

 private:
  const field::Map& map_;
};

}  // namespace screens
