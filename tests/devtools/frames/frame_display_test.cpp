/*
 * Checks the displayed frame rate against the real clock, by running sixty frames with a pause in
 * each. The limits follow from the measured times, so a slow machine doesn't fail the test.
 */
#include "devtools/frames/frame_display.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/canvas/text.h"
#include "engine/canvas/ui.h"
#include "engine/render/scene_drawer.h"

namespace devtools {
namespace {

struct FrameDisplayTest : testing::Test {
  engine::Engine engine;
  std::unique_ptr<engine::Renderer> renderer = engine::MakeNullRenderer();
  engine::SceneDrawer drawer{*renderer};
  engine::Ui ui;
  FrameDisplay& display = CreateFrameDisplay(*renderer);
};

TEST_F(FrameDisplayTest, SaysHowFastTheGameRuns) {
  using Clock = std::chrono::steady_clock;
  std::chrono::duration<float> longest{0};  // longest time between two frames
  display.ShowRate(true);
  for (int i = 0; i < 60; ++i) {
    const auto begin = Clock::now();
    engine.Step(.01f);
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    longest = std::max<std::chrono::duration<float>>(longest, Clock::now() - begin);
  }
  const float rate = std::stof(display.m_Text->text());
  // Half the rate of the slowest frame: if that took .02 s, the display must say more than 25.
  EXPECT_GT(rate, .5f / longest.count());
  // Each round sleeps for at least 10 ms, so more than 100 frames per second can't be true.
  EXPECT_LE(rate, 100);
  display.ShowRate(false);
  EXPECT_FALSE(display.m_Text->object().activeInHierarchy());
}

}  // namespace
}  // namespace devtools
