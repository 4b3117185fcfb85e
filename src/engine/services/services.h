#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/services/analytics.h"
#include "engine/services/device.h"
#include "engine/services/folders.h"
#include "engine/services/help_desk.h"
#include "engine/services/location.h"
#include "engine/services/messaging.h"
#include "engine/services/opened_files.h"
#include "engine/services/preferences.h"
#include "engine/services/protected_store.h"
#include "engine/services/sensors.h"
#include "engine/services/sign_in.h"
#include "engine/services/store.h"

namespace engine {

// Services holds everything that a phone offers to an app besides drawing and sound. The main loop owns it. A
// test may replace each service.
struct Services {
  struct Options {
    std::string app;                  // name of the app, and of its folders
    std::string version;              // "a.b.c.build"
    std::filesystem::path dataDir{};  // contains all folders; empty: the system's usual places
    std::unique_ptr<FixSource> fixes{};
    UnixClock clock = WallClock();
  };
  Services(Engine& engine, Options options);
  ~Services();
  Services(const Services&) = delete;
  Services& operator=(const Services&) = delete;

  static Services& Current();

  Folders folders;
  std::shared_ptr<Preferences> preferences;
  std::shared_ptr<ProtectedStore> secrets;
  std::shared_ptr<Device> device;
  std::shared_ptr<Location> location;
  std::shared_ptr<Sensors> sensors;
  std::shared_ptr<SignIn> signIn;
  std::shared_ptr<Store> store;
  std::shared_ptr<Analytics> analytics;
  std::shared_ptr<Messaging> messaging;
  std::shared_ptr<HelpDesk> helpDesk;

  OpenedFiles openedFiles;
};

}  // namespace engine
