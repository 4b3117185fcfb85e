#pragma once

#include <memory>

namespace app {

// Tells players who keep their position to themselves what it is for, and offers the settings of the device.
// What the caller hands over is held until they have answered.
void AskForLocation(std::shared_ptr<void> busy = nullptr);

}  // namespace app
