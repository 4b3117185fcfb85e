#pragma once

#include <cstdint>

#include "engine/services/services.h"

namespace framework {

// Lets the device vibrate, at each painted block only where the player's settings say so.
class Vibrate {
 public:
  static void SetEnableMode(bool isPaintMode) { m_IsEnablePaintMode = isPaintMode; }
  static void Play(std::int64_t milliseconds) { engine::Services::Current().device->Vibrate(milliseconds); }
  static void VibratePaint() {
    if (m_IsEnablePaintMode) Play(20);
  }

 private:
  static inline bool m_IsEnablePaintMode = false;
};

}  // namespace framework
