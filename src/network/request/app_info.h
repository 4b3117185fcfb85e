#pragma once

#include <string>

#include "engine/services/services.h"

namespace network {

// The version of this build.
struct AppInfo {
  static const std::string& fullVersion() {  // "1.1.1.374": the last number is the build
    return engine::Services::Current().device->facts().version;
  }
  static std::string version() { return fullVersion().substr(0, fullVersion().rfind('.')); }
};

}  // namespace network
