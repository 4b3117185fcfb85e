#pragma once

#include "engine/canvas/graphic.h"

namespace devtools {

// Stands for the map behind the interface: streets between blocks, some of them painted.
class Backdrop : public engine::Graphic {
 public:
  void SetNight(bool night);
  void OnPopulateMesh(engine::Geometry& geometry) override;

 private:
  bool night_ = false;
};

}  // namespace devtools
