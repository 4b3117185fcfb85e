#include <gmock/gmock.h>

#include "framework/text/sha256.h"
#include "network/request/request_header.h"
#include "tests/framework/cache/temp_cache.h"
#include "tests/network/request/offline.h"
#include "tests/network/request/walk.h"

namespace {

using framework::Headers;
using framework::Transfer;
using testing::ElementsAre;
using testing::IsEmpty;

TEST(Request, PutsItsUrlTogether) {
  struct Case {
    const char *resource, *query;
    int limit, offset;
    const char* url;
  };
  const Case cases[] = {
      {"", "", 0, 0, "http://game/api/my/x"},
      {"7", "a=1", 20, 40, "http://game/api/my/x/7/?a=1&_limit=20&_offset=40"},
      {"7", "", 20, 40, "http://game/api/my/x/7/?_limit=20&_offset=40"},
      {"", "ids[]=a&ids[]=b", 0, 40, "http://game/api/my/x/?ids[]=a&ids[]=b"},
  };
  OfflineClient client;
  for (const Case& c : cases) {
    const auto request = std::make_shared<Probe>();
    request->resource_ = c.resource;
    request->query_ = c.query;
    request->GetJson(request->WithNothing(nullptr),
                     {.parallel = network::Parallels::Immediate, .limit = c.limit, .offset = c.offset});
    client.Frames(1);
    EXPECT_THAT(client.plugin.TakeSent(), ElementsAre(c.url));
  }
}

// Each page is requested in the callback of the previous one. No page may get lost, even if a request fails.
TEST(Request, ReadsAListPageByPage) {
  OfflineClient client;
  const auto notes = std::make_shared<walk::Notes>();
  std::vector<int> read;
  std::function<void(int)> next = [&](int offset) {
    notes->GetPaging(20, offset, [&, offset](const auto&, int total) {
      read.push_back(offset);
      if (offset + 20 < total) next(offset + 20);
    });
  };
  next(0);
  client.Frames();
  const auto answer = [&](int offset, int status) {
    client.plugin.Answer("http://game/api/my/notes/?_sort=title&_limit=20&_offset=" + std::to_string(offset),
                         status, R"({"data":{"values":[],"totalCount":45}})");
    client.Frames();
  };
  answer(0, 200);
  answer(20, 500);
  client.engine.Step(10);  // time for the client to repeat the failed request
  client.Frames();
  answer(20, 200);
  answer(40, 200);
  EXPECT_THAT(read, ElementsAre(0, 20, 40));
}

TEST(Request, SaysWhoAsksAndSignsIt) {
  OfflineClient client;
  client.user.playerId = "player";
  client.user.uuid = "session";
  const std::string url = "http://game/api/my/states/visit";
  const auto send = [&] {
    std::make_shared<walk::Visit>()->Put({"a", "b"}, nullptr);
    client.Frames();
    return client.plugin.Waiting(url);
  };
  Headers headers = send().headers;
  EXPECT_EQ(headers["X-Player-Id"], "player");
  EXPECT_EQ(headers["X-UUID"], "session");
  EXPECT_EQ(headers["Content-Type"], "application/json");
  EXPECT_EQ(headers["Accept-Language"], "en");
  EXPECT_TRUE(headers["User-Agent"].starts_with("yarrowind-android/1.1.1.374 (")) << headers["User-Agent"];
  EXPECT_EQ(headers["x-location"], "0.0,0.0");
  EXPECT_EQ(headers["x-location-time"], "0");
  EXPECT_FALSE(headers.contains("x-signature")) << "there is no player secret yet";
  EXPECT_EQ(headers["x-qmr-request-id"].size(), 36u) << "so that a player is made once, too";
  client.plugin.Answer(url, 200, "{}");
  client.Frames();

  client.user.SetSecretKey("secret");
  client.place = {{{35.5, 139.25}}, 1700000000123};
  const auto first = send();
  headers = first.headers;
  EXPECT_EQ(headers["x-location"], "35.5,139.25");
  EXPECT_EQ(headers["x-signature"],
            framework::Sha256("game/api/my/states/visitblockIds=a,bsecret1700000000123"));

  client.place = {{{35.6, 139.25}}, 0};
  client.plugin.Answer(url, Transfer::kConnectionBroken);
  client.Frames();
  client.engine.Step(10);
  client.Frames();
  auto again = client.plugin.Waiting(url);
  EXPECT_EQ(again.body, first.body);
  EXPECT_EQ(again.headers["x-qmr-request-id"], headers["x-qmr-request-id"]);
  EXPECT_EQ(again.headers["x-qmr-request-id"].size(), 36u);
  EXPECT_EQ(again.headers["x-location"], "35.6,139.25");
  EXPECT_NE(again.headers["x-location-time"], "0") << "the device's own time";
  EXPECT_NE(again.headers["x-signature"], headers["x-signature"]);
}

struct Download : network::ApiRequest {
  explicit Download(std::string url) : ApiRequest(std::move(url), "") {}
  using ApiRequest::CacheableGet;
};

TEST(Request, TellsForeignHostsNothingOfThePlayer) {
  OfflineClient client;
  const TempCache cache;
  client.user.uuid = "session";
  for (const auto& [url, isOurs] : {std::pair{"http://game/tiles/15/1/2", true},
                                    {"http://game/tilesandmore/1", false},
                                    {"http://elsewhere/http://game/tiles/1", false}}) {
    std::make_shared<Download>(url)->CacheableGet(nullptr, {.parallel = network::Parallels::Immediate});
    client.Frames(1);
    EXPECT_EQ(client.plugin.Waiting(url).headers.contains("X-UUID"), isOurs) << url;
    EXPECT_TRUE(client.plugin.Waiting(url).headers.contains("User-Agent"));
  }
}

TEST(Request, ADownloadThatCantBeReadIsNotKept) {
  OfflineClient client;
  const TempCache cache;
  std::vector<std::string> read;
  const std::string url = "http://map/1";
  std::make_shared<Download>(url)->CacheableGet([&](const std::string& bytes) {
    read.push_back(bytes);
    if (bytes == "garbage") throw std::runtime_error("not a tile");
  });
  client.Frames();
  client.plugin.Answer(url, 200, "garbage");
  client.RunUntil([&] { return read.size() == 1; });
  EXPECT_FALSE(framework::FileCache::HasCache(url));

  client.plugin.TakeSent();
  client.RunUntil([&] { return !client.plugin.TakeSent().empty(); });
  client.plugin.Answer(url, 200, "tile");
  client.RunUntil([&] { return read.size() == 2; });
  EXPECT_TRUE(framework::FileCache::HasCache(url));
}

TEST(Request, RepliesThatLackSomething) {
  struct Case {
    int status;
    const char *reply, *outcome;
  };
  const Case cases[] = {
      {204, "", "nothing"},
      {200, "<html>", "nothing"},
      {200, "null", "nothing"},
      {200, R"({"meta":{"status":200},"ev":null,"data":null})", "reply"},
  };
  for (const Case& c : cases) {
    OfflineClient client;
    std::string outcome;
    std::make_shared<Probe>()->GetJson<network::records::Responses::Success>(
        [&](const auto& reply) { outcome = reply ? "reply" : "nothing"; });
    client.Frames();
    client.plugin.Answer("http://game/api/my/x", c.status, c.reply);
    client.Frames();
    EXPECT_EQ(outcome, c.outcome) << c.status << c.reply;
  }
}

TEST(Request, TakesTheServersTimeFromFailuresToo) {
  OfflineClient client;
  const auto request = std::make_shared<Probe>();
  request->GetJson(request->WithNothing(nullptr));
  client.Frames();
  client.plugin.Answer("http://game/api/my/x", 500, "", {{"X-SERVER-TIME", "1700000000123"}});
  client.Frames();
  EXPECT_EQ(client.clock.GetUnixTime(), 1700000000);
}

TEST(Request, AFailingGameEventDoesntHideTheReply) {
  OfflineClient client;
  const ExpectError expected("unknown event");
  const auto listener = Probe::onReply.Add(
      [](const auto& reply) { throw std::runtime_error("unknown event " + reply.ev.at(0).type); });
  bool done = false;
  const auto request = std::make_shared<Probe>();
  request->GetJson(request->WithNothing([&] { done = true; }));
  client.Frames();
  client.plugin.Answer("http://game/api/my/x", 200, R"({"ev":[{"type":"UpdateBag","payload":"{}"}]})");
  client.Frames();
  Probe::onReply.Remove(listener);
  EXPECT_TRUE(done);
}

TEST(Request, SignsAFormByTheHashOfItsParts) {
  OfflineClient client;
  client.user.SetSecretKey("secret");
  client.place.time = 5;
  const auto request = std::make_shared<Probe>();
  request->PostForm(network::Repeat::Harmless, {{"image", "bytes", "a.png", "image/png"}},
                    request->WithNothing(nullptr));
  client.Frames();
  Headers headers = client.plugin.Waiting("http://game/api/my/x").headers;
  EXPECT_EQ(headers["x-signature"],
            framework::Sha256("game/api/my/ximage=" + framework::Sha256("bytes") + "secret5"));
  EXPECT_EQ(headers["Content-Type"], "multipart/form-data");
}

}  // namespace
