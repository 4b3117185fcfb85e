#include <fmt/chrono.h>

#include "field/walk/speed_checker.h"
#include "server/painting.h"
#include "state/game/session/profile.h"
#include "tests/field/walk/player_on_the_way.h"
#include "tests/server/walking_player.h"
#include "tests/support/ways.h"

// Tests ways as devices report them, both live and recorded. The test covers everything from the positions,
// the requests and the server to the metres that the player reads.

namespace wiring {
namespace {

using ways::Kind;
using ways::Way;

class WayToTheServer : public field::PlayerOnTheWay {
 protected:
  WayToTheServer() {
    speed = client.managers.Add<field::SpeedChecker>(map, game.work);
    speed->SetEnabled(true);
  }

  std::optional<engine::Fix> Position(std::int64_t time) override {
    const auto second = time / 1000 - begin;
    while (next < positions.size() && positions[next].second <= second) ++next;
    if (next == 0) return std::nullopt;
    const auto& last = positions[next - 1];
    return engine::Fix{(begin + last.second) * 1000, {last.lat, last.lng}, 0, 10};
  }
  void Pass(int seconds) {
    for (; seconds > 0; --seconds) {
      server.call.now = ++now;
      client.clock.SetUnixTimeMillisecond(now * 1000);
      client.engine.Step(1);
      for (const std::string& url : client.plugin.TakeSent()) Serve(url);
    }
  }
  void Serve(const std::string& url) override {
    const std::size_t begin = std::string("http://game/api").size();
    const std::string path = url.substr(begin, url.find("/?") - begin);
    const std::string body = client.plugin.Waiting(url).body.value_or("{}");
    const auto reply = server.Ask(routes, path, server::json::parse(body));
    client.plugin.Answer(url, 200, server::json{{"data", reply}}.dump());
  }

  double Live(const Way& way) {
    positions = way.Positions();
    begin = (now += 24 * 3600) + 1;  // a day after the previous way, which ended elsewhere
    Pass(way.seconds + kRest);
    return metres();
  }
  double Recorded(const Way& way) {
    const auto file = Record(way.Positions());
    now += way.seconds + 3600;
    map.keptWalk->Add(file);
    Pass(kRest);
    return metres();
  }
  field::KeptWalk::Points Record(const std::vector<ways::Position>& way) const {
    std::string gpx = "<gpx><trk><trkseg>";
    for (const auto& [second, lat, lng] : way) {
      gpx += fmt::format(R"(<trkpt lat="{:.7f}" lon="{:.7f}"><time>{:%Y-%m-%dT%H:%M:%S}Z</time></trkpt>)",
                         lat, lng, fmt::gmtime(std::time_t(now + second)));
    }
    field::KeptWalk::Points points;
    for (const auto& fix : engine::RecordedWalk::Read(gpx + "</trkseg></trk></gpx>").fixes)
      points.push_back({fix.place.longitude, fix.place.latitude, std::uint64_t(fix.time), 20});
    return points;
  }
  double metres() const { return double(game.work.profile().totalMoveDistance); }

  static constexpr int kRest = 240;  // seconds of rest, in which the last steps are counted
  engine::Ref<field::SpeedChecker> speed;
  server::WalkingPlayer server;
  const std::vector<server::Route> routes = server::AllRoutes(false);
  std::vector<ways::Position> positions;
  std::size_t next = 0;
  std::int64_t begin = 0;
};

struct EveryWay : WayToTheServer, testing::WithParamInterface<std::tuple<ways::Way, bool>> {};

TEST_P(EveryWay, BringsWhatItsOwnerHasWalked) {
  const auto& [way, isLive] = GetParam();
  const double metres = isLive ? Live(way) : Recorded(way);
  if (way.kind == Kind::Rest) {
    EXPECT_LT(metres, 150);
  } else if (way.kind == Kind::Ride) {
    EXPECT_LT(metres, way.metres / 10);
  } else {
    EXPECT_GT(metres, way.metres * .78);
    EXPECT_LT(metres, way.metres * 1.1);
  }
}

// Returns all ways but a very short one, whose steps can't be told from errors of the positions.
std::vector<Way> ThoseThatCount() {
  std::vector<Way> all = ways::All();
  std::erase_if(all, [](const Way& way) { return way.name == "to and fro, 20 m"; });
  return all;
}
INSTANTIATE_TEST_SUITE_P(All, EveryWay,
                         testing::Combine(testing::ValuesIn(ThoseThatCount()), testing::Bool()),
                         [](const auto& info) {
                           std::string name = std::get<0>(info.param).name;
                           std::erase_if(name, [](char c) { return std::isalnum(c) == 0; });
                           return name + (std::get<1>(info.param) ? "Live" : "Recorded");
                         });

// A phone has recorded a train ride and the walk after it; a watch was stopped on the train.
TEST_F(WayToTheServer, CountsWhateverElseHasRecordedIt) {
  constexpr int kTrain = 1200, kSeconds = kTrain + 1000;
  constexpr double kMetres = 1.4 * (kSeconds - kTrain);
  std::vector<ways::Position> way;
  for (int second = 0; second < kSeconds; ++second) {
    const double east = 25. * std::min(second, kTrain) + 1.4 * std::max(0, second - kTrain);
    way.push_back({second, 35.6812, 139.4 + east / 90'300});
  }
  for (const bool isWatchFirst : {false, true}) {
    const double before = metres();
    auto phone = Record(way), watch = Record({way.begin(), way.begin() + kTrain - 60});
    if (isWatchFirst) std::swap(phone, watch);
    now += 24 * 3600;
    map.keptWalk->Add(phone);
    map.keptWalk->Add(watch);
    Pass(kRest);
    EXPECT_NEAR(metres() - before, kMetres, kMetres / 5) << isWatchFirst;
  }
}

}  // namespace
}  // namespace wiring
