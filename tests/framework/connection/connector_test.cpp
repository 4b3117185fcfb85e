#include "framework/connection/connector.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/scene/engine.h"
#include "tests/framework/cache/temp_cache.h"
#include "tests/framework/http/fake_plugin.h"
#include "tests/support/patience.h"

namespace {

using namespace std::chrono_literals;
using namespace framework;
using framework::FileCache;
using framework::Transfer;
using testing::ElementsAre;

const std::string kUrl = "http://map/1";

struct ConnectorTest : testing::Test {
  struct Reply {
    int status;
    std::string body;
    bool isHttpError;
  };
  void Start(bool cached, const std::string& url = kUrl) {
    Connector::Request request;
    request.url = url;
    request.cached = cached;
    const auto end = [this](Connector* c) { reply = {c->status(), c->body(), c->isHttpError()}; };
    connector.Start(std::move(request), end, end);
  }
  Reply End() {
    for (Patience patience; connector.Update() && connector.connecting();) {
      if (patience.isOver()) throw std::runtime_error("no end");
      std::this_thread::sleep_for(100us);
    }
    return reply;
  }

  engine::Engine engine;
  TempCache cache;
  FakePlugin& plugin = FakePlugin::Install();
  Connector connector;
  Reply reply;
};

TEST_F(ConnectorTest, ADownloadIsCachedAndServedWithoutANewRequest) {
  Start(true);
  plugin.Answer(kUrl, 200, "tile");
  EXPECT_EQ(End().body, "tile");
  EXPECT_THAT(plugin.TakeSent(), ElementsAre(kUrl));

  Start(true);
  EXPECT_EQ(End().body, "tile");
  EXPECT_EQ(reply.status, 200);
  EXPECT_THAT(plugin.TakeSent(), ElementsAre());

  connector.RejectCachedFile();
  Start(true);
  EXPECT_THAT(plugin.TakeSent(), ElementsAre(kUrl));
}

TEST_F(ConnectorTest, FailuresAreNeverCachedButTheirPageIsDelivered) {
  for (const std::string url : {"http://map/1", "http://master/Item.pbf"}) {
    Start(true, url);
    plugin.Answer(url, 503, "maintenance");
    EXPECT_EQ(End().status, 503);
    EXPECT_EQ(reply.body, "maintenance");
    EXPECT_FALSE(FileCache::HasCache(url));
  }
}

TEST_F(ConnectorTest, AFileRemovedBeforeItWasReadIsA503) {
  Start(true);
  plugin.Answer(kUrl, 200, "tile");
  std::filesystem::remove(FileCache::GetCacheFilePath(kUrl));
  EXPECT_EQ(End().status, 503);
}

TEST_F(ConnectorTest, ExpiryIsTheDateOfTheReplyPlusMaxAgeOrAYearFromNow) {
  const auto year = std::chrono::system_clock::now() + std::chrono::years(1);
  const auto date = std::chrono::sys_days(std::chrono::year(2030) / 2 / 28) + 23h;
  const std::string dateText = "Thu, 28 Feb 2030 23:00:00 GMT";
  const struct {
    Headers headers;
    std::optional<std::chrono::system_clock::time_point> expire;
  } cases[] = {
      {{{"date", dateText}, {"cache-control", "private, MAX-AGE=7200"}}, date + 2h},
      {{{"date", dateText}, {"cache-control", "max-age=0"}}, date},
      {{{"date", dateText}, {"cache-control", "no-store"}}, {}},
      {{{"date", dateText}, {"cache-control", "max-age=99999999999"}}, {}},
      {{{"date", "today"}, {"cache-control", "max-age=600"}}, {}},
      {{{"cache-control", "max-age=600"}}, {}},
  };
  for (const auto& c : cases) {
    Transfer answer({.url = kUrl});
    answer.headers.assign(c.headers.begin(), c.headers.end());
    const auto expire = framework::ExpiryOf(answer);
    if (c.expire) {
      EXPECT_EQ(expire, *c.expire);
    } else {
      EXPECT_LT(std::chrono::abs(expire - year), 1min);
    }
  }
}

TEST_F(ConnectorTest, HttpErrorsLieOutside200To300) {
  for (const auto& [code, isError] :
       {std::pair(199, true), {200, false}, {300, false}, {301, true}, {404, true}}) {
    Start(false);
    plugin.Answer(kUrl, code);
    EXPECT_EQ(End().isHttpError, isError) << code;
  }
}

}  // namespace
