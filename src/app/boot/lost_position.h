#pragma once

#include "engine/scene/component.h"

namespace app {

// A line on the map when nobody knows any longer where the player is, in a tunnel say, and one when that is
// over. Belongs to the first scene.
class LostPosition : public engine::Component {
 public:
  void OnUpdate() override;

 private:
  double m_KnownAt = 0;
  bool m_IsTold = false;
};

}  // namespace app
