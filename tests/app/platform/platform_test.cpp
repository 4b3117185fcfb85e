#include "app/platform/platform.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "tests/engine/services/temp_folder.h"

namespace app {
namespace {

struct PlatformTest : testing::Test {
  static Options Brief(const std::filesystem::path& folder) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Options options;
    options.dataDir = folder;
    options.window = {800, 600};  // of another form than the usual one
    options.seconds = .1f;
    return options;
  }
  const engine::TempFolder folder;
  const engine::Instance instance{folder.path};
  Platform platform{Brief(folder.path), instance};
};

TEST_F(PlatformTest, TouchCountsWhereThePictureIsSeen) {
  SDL_Event move{};
  move.type = SDL_MOUSEMOTION;
  move.motion.x = 100;
  move.motion.y = 50;
  SDL_PushEvent(&move);
  platform.Run();
  EXPECT_EQ(engine::Input::Current().pointer(), glm::vec2(100, 550));
}

TEST_F(PlatformTest, TheGameIsComeBackToWhenTheComputerHasSlept) {
  struct Sleeper : engine::Component {
    void OnPause(bool paused) override { told.push_back(paused); }
    std::vector<bool> told;
  };
  const auto& sleeper = engine::Object::Create("sleeper").Add<Sleeper>();
  platform.Run([asked = 0]() mutable { return ++asked < 3 ? 0 : 8 * 3'600'000; });
  EXPECT_EQ(sleeper.told, (std::vector<bool>{true, false}));
}

}  // namespace
}  // namespace app
