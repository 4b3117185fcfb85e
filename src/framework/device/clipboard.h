/*
 * Puts text on the device's clipboard through the engine's current device service.
 */
#pragma once

#include <string>

#include "engine/services/services.h"

namespace framework {

struct Clipboard {
  static void SetText(const std::string& text) { engine::Services::Current().device->SetClipboard(text); }
};

}  // namespace framework
