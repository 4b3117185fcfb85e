#pragma once

#include <functional>

#include "engine/canvas/rect.h"

namespace ui {

// The part of the screen that no camera and no round corner covers, in pixels: the whole of it, unless a
// device says otherwise.
inline std::function<engine::Area()> safeArea;
engine::Area GetSafeArea();

// Fits its rectangle, whose parent covers the screen, into the safe area.
struct SafeAreaBounds : engine::Component {
  void OnStart() override;
};
// Make their rectangle higher by the strip above or below the safe area.
struct SafeAreaHeader : engine::Component {
  void OnStart() override;
};
struct SafeAreaFooter : engine::Component {
  void OnStart() override;
};

}  // namespace ui
