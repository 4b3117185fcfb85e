#include "engine/render/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/render/screen.h"
#include "tests/engine/services/temp_folder.h"

namespace engine {
namespace {

TEST(WindowPlace, LiesInSightWhateverHasBecomeOfTheScreen) {
  constexpr glm::ivec2 kRoom{1920, 30}, kRoomSize{1280, 770};  // position and size of the remaining screen
  const struct {
    const char* what;
    WindowPlace left, now;
  } cases[] = {
      {"as it was", {{2000, 50}, {540, 700}, true}, {{2000, 50}, {540, 700}, true}},
      {"over the edge", {{3000, 700}, {540, 700}}, {{2660, 100}, {540, 700}}},
      {"on another screen", {{-900, -50}, {540, 700}}, {{1920, 30}, {540, 700}}},
      {"too large", {{2000, 50}, {1080, 1920}}, {{2000, 30}, {1080, 770}}},
  };
  for (const auto& c : cases) EXPECT_EQ(c.left.Within(kRoom, kRoomSize), c.now) << c.what;
}

TEST(WindowPlace, AtFirstTheGameTakesTheSamePartOfAnyScreen) {
  EXPECT_EQ(UsualWindowSize({1366, 768}), glm::ivec2(540, 682)) << "with room for a title bar";
  EXPECT_EQ(UsualWindowSize({1920, 1080}), glm::ivec2(540, 960));
  EXPECT_EQ(UsualWindowSize({3840, 2160}), glm::ivec2(1080, 1920));
  EXPECT_EQ(UsualWindowSize({2160, 3840}), glm::ivec2(1080, 1920)) << "turned upright";
}

TEST(Window, OpensAsLargeAsItWasLeft) {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  const TempFolder folder;
  const auto file = folder.path / "window";
  const auto open = [&](std::optional<glm::ivec2> size = {}) {
    return std::make_unique<Window>("test", size, file);
  };
  auto window = open();
  EXPECT_EQ(Screen::size(), glm::ivec2(540, 960));
  SDL_SetWindowSize(window->handle(), 700, 800);
  window = nullptr;
  window = open();
  EXPECT_EQ(Screen::size(), glm::ivec2(700, 800));
  window = nullptr;
  window = open(glm::ivec2(400, 600));
  EXPECT_EQ(Screen::size(), glm::ivec2(400, 600));
  window = nullptr;
  window = open();
  EXPECT_EQ(Screen::size(), glm::ivec2(700, 800)) << "a size for once";
}

}  // namespace
}  // namespace engine
