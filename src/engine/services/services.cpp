#include "engine/services/services.h"

#include <stdexcept>

#include "engine/files/part_file.h"

namespace engine {

namespace {

Services* current = nullptr;

}  // namespace

Services::Services(Engine& engine, Options options)
    : folders(FindFolders(options.app, options.dataDir)),
      preferences(std::make_shared<FilePreferences>(folders.settings / "preferences.json")),
      secrets(std::make_shared<FileProtectedStore>(folders.data / "protected")),
      device(std::make_shared<Desktop>(ReadDeviceFacts(options.version))),
      location(std::make_shared<Location>(engine, std::move(options.fixes), folders.state,
                                          std::move(options.clock))),
      sensors(std::make_shared<Sensors>(location)),
      signIn(std::make_shared<LocalSignIn>(secrets)),
      store(std::make_shared<Store>(Store::Shop{}, folders.state / "purchases.json")),
      analytics(std::make_shared<LocalAnalytics>(folders.state)),
      messaging(std::make_shared<Messaging>(preferences)),
      helpDesk(std::make_shared<HelpDesk>(device, folders.state)),
      openedFiles(folders.state) {
  for (const auto& folder : {folders.settings, folders.data / "protected", folders.state}) {
    PartFile::ClearOld(folder);
  }
  current = this;
}

Services::~Services() {
  if (current == this) current = nullptr;
}

Services& Services::Current() {
  if (current == nullptr) throw std::logic_error("no services");
  return *current;
}

}  // namespace engine
