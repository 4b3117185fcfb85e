#pragma once

#include "engine/canvas/graphic.h"

namespace devtools {

// A simple picture of the map behind the interface: streets and blocks, some of them painted.
class Backdrop : public engine::Graphic {
 public:
  void SetNight(bool night);
  void OnPopulateMesh(engine::Geometry& geometry) override;

 private:
  bool night_ = false;
};

}  // namespace devtools
