// walkmap: walk, and paint the map of Japan.

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <exception>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "app/platform/platform.h"
#include "save/player_save.h"
#include "wiring/wiring.h"
#ifdef WALKMAP_DEVTOOLS
#include "devtools/start/start.h"
#include "state/game/game.h"
#endif

int main(int count, char** words) {
  if (std::find(words + 1, words + count, std::string_view("--help")) != words + count) {
    fmt::print("{}", app::kUsage);
    return 0;
  }
  try {
    const app::Options options = app::ParseOptions({words + 1, words + count});
    const engine::Folders folders = engine::FindFolders(app::kName, options.dataDir);
    const engine::Instance instance(folders.state);
    if (!instance.isFirst()) {
      const std::vector<std::string> links = app::LinksOf(options);
      for (const std::string& link : links) {
        if (!instance.HandOver(link))
          throw std::runtime_error("walkmap is open already, but hasn't got this.");
      }
      fmt::print("walkmap is open already{}.\n", links[0].empty() ? "" : " and takes it from here");
      return 0;
    }
    engine::DemandAccess(folders);
    save::PlayerSave save;
    app::Platform platform(options, instance);
    wiring::AddMapShaders(platform.renderer());
    [[maybe_unused]] const auto [game, map] = wiring::Start(options, save);
#ifdef WALKMAP_DEVTOOLS
    devtools::Start(platform.renderer(), game, map, options.tools);
#endif
    platform.Run();
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
