#pragma once

#include <string>

#include "engine/scene/object.h"
#include "engine/scene/routine.h"

namespace app {

// The loading screen, which also opens when the game restarts.
struct Loading {
  static constexpr char kName[] = "Loading";
};

// Gives the SequenceManager the functions that load scenes and textures, and requests the first screen. Part
// of the first scene.
class Bootstrap : public engine::Component {
 public:
  void OnStart() override;

 private:
  engine::Steps ChangeScene(std::string sequenceName);

  std::string scene_;  // the last requested scene, which may still be loading
};

}  // namespace app
