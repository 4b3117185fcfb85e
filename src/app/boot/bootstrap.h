#pragma once

#include "engine/scene/object.h"

namespace App {

// Tells the screen flow what it doesn't know by itself (which scene a screen needs, which server call, when a
// change fades) and asks for the first screen. Part of the first scene.
class Bootstrap : public engine::Component {
 public:
  void OnStart() override;
};

}  // namespace App
