#pragma once

#include "engine/scene/object.h"

namespace app {

// Gives the screen flow what belongs to layers above it, scenes and textures, and asks for the first screen.
// Part of the first scene.
class Bootstrap : public engine::Component {
 public:
  void OnStart() override;
};

}  // namespace app
