#pragma once

#include <functional>

#include "engine/canvas/rect.h"

namespace ui {

// The part of the screen, in pixels, that isn't covered by a camera or by round corners. Without a function
// for the device, it is the whole screen.
inline std::function<engine::Area()> safeArea;
engine::Area GetSafeArea();

// Fits its rectangle, whose parent covers the screen, into the safe area.
struct SafeAreaBounds : engine::Component {
  void OnStart() override;
};
// These components extend their rectangle by the strip above or below the safe area.
struct SafeAreaHeader : engine::Component {
  void OnStart() override;
};
struct SafeAreaFooter : engine::Component {
  void OnStart() override;
};

}  // namespace ui
