#include "app/platform/platform.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/render/camera.h"
#include "engine/scene/maths.h"
#include "tests/engine/services/temp_folder.h"

namespace app {
namespace {

struct PlatformTest : testing::Test {
  explicit PlatformTest(float seconds = .1f) : platform(Brief(folder.path, seconds), instance) {}

  static Options Brief(const std::filesystem::path& folder, float seconds) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Options options;
    options.dataDir = folder;
    options.window = {800, 600};  // other proportions than the default
    options.seconds = seconds;
    return options;
  }
  const engine::TempFolder folder;
  const engine::Instance instance{folder.path};
  Platform platform;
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

// Runs for up to 3 seconds, so that a window can come back even on a busy machine.
struct PutAwayTest : PlatformTest {
  PutAwayTest() : PlatformTest(3) {}

  static void Tell(Uint32 type, int what = 0) {
    SDL_Event event{};
    event.type = type;
    if (type == SDL_WINDOWEVENT) event.window.event = Uint8(what);
    SDL_PushEvent(&event);
  }
};

// Meanwhile, the mouse keeps sending events, as if the player worked in another window.
TEST_F(PutAwayTest, TheGameGoesOnUnseenInItsOwnTimeAndIsDrawnAtOnceWhenItComesBack) {
  struct Shown : engine::Component {
    void OnUpdate() override {
      const double now = engine::Engine::Current().clock().realtime;
      const std::chrono::duration<double> wall = Platform::UpTime() - begin;
      EXPECT_LE(now, wall.count() + .1);
      if (now < .7) {
        ++unseen;
        EXPECT_EQ(frames, 0);
      } else if (!std::exchange(isBack, true)) {
        Tell(SDL_WINDOWEVENT, SDL_WINDOWEVENT_RESTORED);
      }
    }
    const std::chrono::nanoseconds begin = Platform::UpTime();
    int unseen = 0, frames = 0;
    bool isBack = false;
  };
  engine::Object& object = engine::Object::Create("camera");
  auto& shown = object.Add<Shown>();
  object.Add<engine::Camera>().beforeDrawing.Add([&](engine::Camera&) {
    ++shown.frames;
    engine::Engine::Current().Quit();
  });
  Tell(SDL_WINDOWEVENT, SDL_WINDOWEVENT_MINIMIZED);
  const std::jthread mouse([](const std::stop_token& isOver) {
    for (; !isOver.stop_requested(); std::this_thread::sleep_for(std::chrono::milliseconds(2)))
      Tell(SDL_MOUSEMOTION);
  });
  platform.Run();
  EXPECT_GE(shown.unseen, 1);
  EXPECT_LE(shown.unseen, 3) << "that costs the battery";
  EXPECT_EQ(shown.frames, 1);
}

struct WalkTest : PlatformTest {
  struct Turning : engine::Component {
    void OnUpdate() override {
      object().SetRotation(engine::FromEuler({40, yaw, 0}));
      yaw += (60 - yaw) * .3f;
      if (yaw > 20) engine::Input::Current().Inject(engine::MouseEvent{engine::MouseEvent::Release, {9, 9}});
    }
    float yaw = 0;
  };
  WalkTest() : PlatformTest(1) {
    engine::Object& camera = engine::Object::Create("camera");
    camera.Add<engine::Camera>().isMain = true;
    camera.SetRotation(engine::FromEuler({40, 0, 0}));
    camera.Add<Turning>();
    engine::Services::Current().location->Start();
    engine::Input::Current().Inject(engine::KeyEvent{engine::Key::Right, true});
  }
  // By a clock that leaves time for every frame, on a busy machine, too.
  void Run() {
    platform.Run([now = Platform::UpTime()]() mutable { return now += std::chrono::milliseconds(5); });
  }
};

TEST_F(WalkTest, AHeldKeyLeadsStraightOnWhileTheMapTurns) {
  Run();
  EXPECT_NEAR(engine::Services::Current().location->heading(), 90, 5);
}

// The map continues to turn for a moment after the mouse button has been released.
TEST_F(WalkTest, AHeldKeyFollowsAHandThatTurnsTheMap) {
  engine::Input::Current().Inject(engine::MouseEvent{engine::MouseEvent::Press, {9, 9}});
  Run();
  EXPECT_NEAR(engine::Services::Current().location->heading(), 150, 2);
}

// One file is dropped on the window, the other one comes from a second start of the program.
TEST_F(PlatformTest, FilesWaitUntilTheyAreTaken) {
  SDL_Event drop{};
  drop.type = SDL_DROPFILE;
  drop.drop.file = SDL_strdup("/walks/a b.gpx");
  SDL_PushEvent(&drop);
  Options second;
  second.walked = {"/walks/#1.gpx"};
  second.start = {34.5, 133.25};
  instance.HandOver(LinksOf(second).at(0));
  platform.Run();
  const auto files = engine::OpenedFiles(folder.path / "state").waiting();  // read as after a restart
  ASSERT_EQ(files.size(), 2);
  const bool isDropFirst = !files[0].start;
  EXPECT_EQ(files[isDropFirst ? 0 : 1].path, "/walks/a b.gpx");
  EXPECT_EQ(files[isDropFirst ? 1 : 0].path, "/walks/#1.gpx");
  EXPECT_EQ(files[isDropFirst ? 1 : 0].start, second.start);
}

TEST_F(PlatformTest, TheGameIsComeBackToWhenTheComputerHasSlept) {
  struct Sleeper : engine::Component {
    void OnPause(bool paused) override { told.push_back(paused); }
    std::vector<bool> told;
  };
  const auto& sleeper = engine::Object::Create("sleeper").Add<Sleeper>();
  platform.Run(
      [asked = 0]() mutable { return Platform::UpTime() + std::chrono::hours(++asked == 1 ? 0 : 8); });
  EXPECT_EQ(sleeper.told, (std::vector<bool>{true, false}));
}

}  // namespace
}  // namespace app
