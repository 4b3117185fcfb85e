#pragma once

#include <algorithm>

#include "framework/text/sha256.h"
#include "server/reserved.h"
#include "server/routes/routes.h"

namespace server {

constexpr double kPace = 1.4;  // metres a second

// Passes blocks while the game is closed, and returns those that were painted.
inline std::vector<std::string> Pass(Call& call, const std::vector<std::string>& ids, int64_t time,
                                     Touch touch = Touch::Walk) {
  Painting painting(call, Painting::kNothing);
  std::vector<std::string> painted = PassBlocks(call, painting, ids, time, touch);
  painting.Finish();
  return painted;
}

// A player whose positions may be reported to the server at any time.
struct WalkingPlayer {
  WalkingPlayer() {
    call.playerId = "aoi";
    call.place = {35.6812, 139.7671};
    call.loaded.emplace();
    store.Run("INSERT INTO accounts VALUES('Anonymous', 'AA', 1, 'secret')");
    store.Run("INSERT INTO players VALUES('aoi', 'Anonymous', 'AA', '', 'session', 0, '{}')");
    Open();
  }
  json Ask(const std::vector<Route>& routes, const std::string& path, json body = {}) {
    call.body = std::move(body);
    return json::parse(std::ranges::find(routes, path, &Route::path)->handle(call).text);
  }
  void Open() {
    Ask(kAccountRoutes, "/login",
        {{"refreshUuid", true},
         {"accountProviderId", "Anonymous"},
         {"hashedAccountId", "AA"},
         {"nonce", "1"},
         {"signature", framework::Sha256("AnonymousAAsecret1")}});
  }
  // Walks north, and returns a point for every ten seconds.
  json Walk(int64_t seconds, double pace = kPace) {
    json points = json::array();
    for (const int64_t end = call.now + seconds; call.now < end;) {
      call.now += 10;
      call.place.lat += 10 * pace / 110'950;
      points.push_back({{"lat", call.place.lat},
                        {"lng", call.place.lng},
                        {"timestamp", call.now * 1000},
                        {"radius", 20},
                        {"foreground", isOpen}});
    }
    return points;
  }
  void Report() { Ask(kPlayerRoutes, "/my/speeds"); }
  // Reports points as the game does, repeatedly until all have been accepted. Returns the last reply.
  json Tell(json points) {
    json reply;
    while (!points.empty()) {
      reply = Ask(kBlockRoutes, "/my/states/bgVisit", {{"visitPoints", points}, {"isAll", isOpen}});
      while (points[0]["timestamp"] != reply["lastProcessedTimestamp"]) points.erase(0);
      points.erase(0);
    }
    return reply;
  }

  Store store{""};
  town::Town town;
  Tables tables{MASTERDATA_FOLDER};
  Call call{store, town, tables, 1'800'024'600};
  bool isOpen = true;  // whether the game is open
};

}  // namespace server
