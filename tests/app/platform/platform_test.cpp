#include "app/platform/platform.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "tests/engine/services/temp_folder.h"

namespace app {
namespace {

// Of a window with another form than the usual one.
TEST(Platform, TouchCountsWhereThePictureIsSeen) {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  const engine::TempFolder folder;
  const engine::Instance instance(folder.path);
  Options options;
  options.dataDir = folder.path;
  options.window = {800, 600};
  options.seconds = .1f;
  Platform platform(options, instance);
  SDL_Event move{};
  move.type = SDL_MOUSEMOTION;
  move.motion.x = 100;
  move.motion.y = 50;
  SDL_PushEvent(&move);
  platform.Run();
  EXPECT_EQ(engine::Input::Current().pointer(), glm::vec2(100, 550));
}

}  // namespace
}  // namespace app
