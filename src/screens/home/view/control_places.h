#pragma once

#include "engine/scene/component.h"

namespace field {
struct Map;
}

namespace screens {

// Tells the map where controls and celebrations are, so that it shows no names there. The places stay
// reserved while another screen is open; otherwise names would appear there for a moment when the map
// returns.
class ControlPlaces : public engine::Component {
 public:
  explicit ControlPlaces(const field::Map& map) : map_(map) {}

  void OnLateUpdate() override;

 private:
  const field::Map& map_;
};

}  // namespace screens
