#pragma once

#include <string>

#include "engine/scene/object.h"
#include "engine/scene/routine.h"

namespace app {

// The first screen, with which the game also begins anew.
struct Loading {
  static constexpr char kName[] = "Loading";
};

// Gives the screen flow what belongs to layers above it, scenes and textures, and asks for the first screen.
// Part of the first scene.
class Bootstrap : public engine::Component {
 public:
  void OnStart() override;

 private:
  engine::Steps ChangeScene(std::string sequenceName);

  std::string scene_;  // asked for last; it may not be there yet
};

}  // namespace app
