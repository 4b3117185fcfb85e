// Measures how fast the local game server answers, to make sure that it doesn't limit other measurements. The
// client runs in the same process: pin both to one core (taskset -c 0) to measure them together.
#include <benchmark/benchmark.h>
#include <httplib.h>

#include <ctime>
#include <nlohmann/json.hpp>
#include <string>
#include <thread>
#include <vector>

#include "framework/text/sha256.h"
#include "server/game_server.h"
#include "server/legs.h"
#include "server/signature.h"
#include "server/town/town.h"
#include "tests/engine/services/temp_folder.h"

namespace {

using nlohmann::json;

// A logged-in player who has visited the first blocks.
struct Session {
  explicit Session(const server::Settings& settings = {})
      : server(settings), http("127.0.0.1", server.port()) {
    http.set_keep_alive(true);
    http.set_tcp_nodelay(true);
    const std::string account = "A0", nonce = "1";
    const json registered = Send("POST", "/users/registerAccount",
                                 {{"hashedAccountId", account}, {"accountProviderId", "Anonymous"}});
    const json created =
        Send("POST", "/my/players",
             {{"accountId", account},
              {"accountProviderId", "Anonymous"},
              {"nonce", nonce},
              {"signature",
               framework::Sha256("Anonymous" + account + registered["secretKey"].get<std::string>() + nonce)},
              {"name", "Bench"},
              {"skinId", nullptr},
              {"secretKey", "bench"}});
    player = created["player"]["id"];
    session = created["player"]["uuid"];
    town::Town town;
    const auto tile = town.Tile(15, 29102, 12903);
    for (const auto& block : tile->blocks()) blocks.push_back(block.block_id());
    blocks.resize(128);
    Send("PUT", "/my/states/visit",
         {{"blockIds", std::vector<std::string>(blocks.begin(), blocks.begin() + 64)}});
  }

  httplib::Headers Headers(const std::string& target, const std::string& body) const {
    const std::string text = body.empty() ? "" : server::CanonicalText(body), time = "1700000000000";
    const std::string host = "127.0.0.1:" + std::to_string(server.port());
    return {{"X-Player-Id", player},
            {"X-UUID", session},
            {"x-location", "35.68,139.76"},
            {"x-location-time", time},
            {"x-signature", player.empty() ? "" : server::Signature(host + target, text, "bench", time)}};
  }

  json Send(const std::string& method, const std::string& path, const json& body) {
    httplib::Request request;
    request.method = method;
    request.path = "/api/v1" + path;
    request.body = body.dump();
    request.headers = Headers(request.path, request.body);
    return json::parse(http.send(request)->body)["data"];
  }

  server::GameServer server;
  httplib::Client http;
  std::string player, session;
  std::vector<std::string> blocks;
};

void BlockStates(benchmark::State& state) {
  Session session;
  std::string target = "/api/v1/my/states/?";
  for (int i = 0; i < state.range(0); ++i) target += (i ? "&blockIds[]=" : "blockIds[]=") + session.blocks[i];
  const httplib::Headers headers = session.Headers(target, "");
  for (auto _ : state) {
    const auto reply = session.http.Get(target, headers);
    if (!reply || reply->status != 200) state.SkipWithError("refused");
  }
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(BlockStates)->Arg(16)->Arg(128)->MeasureProcessCPUTime()->Unit(benchmark::kMicrosecond);

// Measures the time from a change until its answer, with the state in memory or on the disk. With the disk,
// the server writes the change before it answers.
void Change(benchmark::State& state) {
  const engine::TempFolder folder;
  Session session({.data = state.range(0) != 0 ? folder / "world.db" : ""});
  for (int i = 0; auto _ : state) {
    session.Send("PUT", "/my/states/visit", {{"blockIds", {session.blocks[i++ % 128]}}});
  }
}
BENCHMARK(Change)->ArgName("onDisk")->Arg(0)->Arg(1)->UseRealTime()->Unit(benchmark::kMicrosecond);

// Measures requests that only read, while other requests write without a pause: reading must not wait for the
// disk.
void BlockStatesBesideChanges(benchmark::State& state) {
  const engine::TempFolder folder;
  Session session({.data = folder / "world.db"});
  httplib::Client reader("127.0.0.1", session.server.port());
  reader.set_keep_alive(true);
  reader.set_tcp_nodelay(true);
  const std::string target = "/api/v1/my/states/?blockIds[]=" + session.blocks[0];
  const httplib::Headers headers = session.Headers(target, "");
  std::jthread changes([&](const std::stop_token& end) {
    for (int i = 0; !end.stop_requested(); ++i)
      session.Send("PUT", "/my/states/visit", {{"blockIds", {session.blocks[i % 128]}}});
  });
  for (auto _ : state) {
    const auto reply = reader.Get(target, headers);
    if (!reply || reply->status != 200) state.SkipWithError("refused");
  }
}
BENCHMARK(BlockStatesBesideChanges)->UseRealTime()->Unit(benchmark::kMicrosecond);

// Measures how long it takes to find the walks in a day's positions from a watch.
void LongWay(benchmark::State& state) {
  std::vector<server::WayPoint> points;
  for (int second = 0; second < 20'000; ++second)
    points.push_back({1'800'000'000 + second, {35.68 + 1.4 * second / 111'195, 139.76}, 30});
  for (auto _ : state) benchmark::DoNotOptimize(server::FindLegs(points, 8));
}
BENCHMARK(LongWay)->Unit(benchmark::kMillisecond);

// Measures a request with the largest number of positions, at a given interval in seconds.
void TellWay(benchmark::State& state) {
  constexpr int kPoints = 200;
  for (auto _ : state) {
    state.PauseTiming();
    Session session;
    const std::int64_t every = state.range(0), begin = std::time(nullptr) - (kPoints + 1) * every;
    json points;
    for (int i = 0; i < kPoints; ++i) {
      points.push_back({{"lat", 35.68 + 1.4 * double(i * every) / 111'195},
                        {"lng", 139.76},
                        {"timestamp", (begin + i * every) * 1000},
                        {"radius", 30}});
    }
    state.ResumeTiming();
    if (session.Send("PUT", "/my/states/bgVisit", {{"visitPoints", points}})["metres"] == 0)
      state.SkipWithError("nothing counts");
  }
}
BENCHMARK(TellWay)->Arg(3)->Arg(120)->Arg(600)->UseRealTime()->Unit(benchmark::kMillisecond);

void CityTile(benchmark::State& state) {
  constexpr int kFirst = 29000, kTiles = 100;  // the tiles lead from the mountains to the city by the sea
  for (int i = 0; auto _ : state) {
    town::Town town;  // a new town, without cached data
    const auto tile = town.Tile(15, kFirst + i++ % kTiles, 12903);
    if (!tile) return state.SkipWithError("a tile without land");
    benchmark::DoNotOptimize(tile->SerializeAsString());
  }
}
BENCHMARK(CityTile)->Unit(benchmark::kMillisecond);

// Measures tiles on the coast, where blocks are cut off at the sea.
void CoastTile(benchmark::State& state) {
  for (int i = 0; auto _ : state) {
    town::Town town;
    benchmark::DoNotOptimize(town.Tile(15, 29110 + i % 4, 12905 + i / 4 % 4)->SerializeAsString());
    ++i;
  }
}
BENCHMARK(CoastTile)->Unit(benchmark::kMillisecond);

// Measures the tiles of regions and of the drawn map around the capital.
void RegionTile(benchmark::State& state) {
  const int zoom = int(state.range(0)), x = 14551 >> (14 - zoom), y = 6451 >> (14 - zoom);
  for (int i = 0; auto _ : state) {
    town::Town town;
    benchmark::DoNotOptimize(town.Tile(zoom, x - i++ % 2, y)->SerializeAsString());
  }
}
BENCHMARK(RegionTile)->Arg(13)->Arg(10)->Arg(8)->Arg(6)->Unit(benchmark::kMillisecond);

void Picture(benchmark::State& state) {
  const int zoom = int(state.range(0)), x = 29102 >> (15 - zoom), y = 12903 >> (15 - zoom);
  for (int i = 0; auto _ : state) {
    town::Town town;
    benchmark::DoNotOptimize(town.Picture(zoom, x - i++ % 2, y));
  }
}
BENCHMARK(Picture)->Arg(15)->Arg(13)->Arg(11)->Arg(9)->Arg(6)->Arg(4)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
