#pragma once

#include <spdlog/spdlog.h>

#include <string>

namespace App {

// The links that the app is opened with. The app manager passes them on from the messaging service, each once
// as it was opened and once with where it leads. None is acted upon yet.
class DynamicLinkHandler {
 public:
  static void OnReceived(const std::string& /*uri*/) { s_WaitResolve = true; }
  static void OnResolved(const std::string& /*url*/) {
    s_WaitResolve = false;
    spdlog::info("the link that the app was opened with isn't followed");
  }

  // The boot waits while it isn't known where a link leads.
  static bool WantBlock() { return s_WaitResolve; }

 private:
  static inline bool s_WaitResolve = false;
};

}  // namespace App
