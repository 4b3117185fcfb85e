#include "engine/scene/now.h"
#include "state/game/session/profile.h"
#include "tests/wiring/on_the_map.h"

// The player's kilometres, however a game ends.

namespace wiring {
namespace {

struct WayOfAPlayer : OnTheMap {
  double metres() const { return static_cast<double>(game.state->work.profile().totalMoveDistance); }
  // The server has a clock of its own, by which nobody may be faster than a runner.
  void Run(double seconds) {
    const double end = engine::RealTime() + seconds;
    game.steering = {{1, 0}, true};
    while (engine::RealTime() < end) {
      game.engine.Step(WholeGame::kFrame);
      game.Press();
      std::this_thread::sleep_for(std::chrono::duration<float>(WholeGame::kFrame));
    }
    game.steering = {};
  }
};

TEST_F(WayOfAPlayer, CountsAfterARestart) {
  constexpr double kSeconds = 8, kWay = kSeconds * engine::Walker::kFastPace, kFewSteps = 20;
  double expected = 0;
  for (const bool isCut : {false, true}) {
    SCOPED_TRACE(isCut ? "without a server" : "in the last minute");
    if (isCut) server.Misbehave({server::Fault::Reset, "/", 1 << 30});
    Run(kSeconds);
    server.Behave();
    Restart();
    expected += kWay;
    game.RunUntil([&] { return metres() > expected - kFewSteps; });
    EXPECT_LT(metres(), expected + 1);
    expected = metres();
  }
}

}  // namespace
}  // namespace wiring
