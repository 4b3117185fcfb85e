#pragma once

#include "engine/scene/object.h"

namespace App::UI {

// The part of a screen that lies on the interface's main layer: fills it, and goes with the screen.
engine::Object& AddSheet(engine::Object& screen, std::string name);

}  // namespace App::UI
