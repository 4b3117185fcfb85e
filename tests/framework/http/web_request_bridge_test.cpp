#include "framework/http/web_request_bridge.h"

#include <gmock/gmock.h>

#include <thread>

#include "tests/framework/cache/temp_cache.h"
#include "tests/framework/http/fake_plugin.h"
#include "tests/framework/http/gzip.h"

namespace {

using namespace std::chrono_literals;
using namespace Fwk::Network;
using Fwk::Core::FileCache;
using Mhttp::Client;
using testing::ElementsAre;
using testing::Pointee;

const std::string kUrl = "http://map/1";

struct WebRequestBridgeTest : testing::Test {
  template <class Handler>
  std::unique_ptr<WebRequestBridge> Send(const std::string& url = kUrl) {
    auto bridge = std::make_unique<WebRequestBridge>(url);
    bridge->downloadHandler = std::make_unique<Handler>(*bridge);
    bridge->SendWebRequest();
    return bridge;
  }
  static void Finish(WebRequestBridge& bridge) {
    Client::Update();
    const auto deadline = std::chrono::steady_clock::now() + 10s;
    while (!bridge.isDone()) {
      ASSERT_LT(std::chrono::steady_clock::now(), deadline);
      std::this_thread::sleep_for(100us);
    }
  }

  TempCache cache;
  FakePlugin& plugin = FakePlugin::Install();
};
using Buffer = DownloadHandlerMaybeCompressedBuffer;
using Cacheable = CacheableDownloadHandler;

TEST_F(WebRequestBridgeTest, BodiesInMemoryArriveUnpacked) {
  const std::string text(100000, 'x');
  const struct {
    std::string reply;
    Headers headers;
    std::string body;
  } cases[] = {
      {"{}", {}, "{}"},
      {"", {}, ""},
      {Gzip(text), {{"Content-Encoding", "gzip"}}, text},
      {Gzip("one") + Gzip("two"), {{"Content-Encoding", "gzip"}}, "onetwo"},
      {"", {{"Content-Encoding", "gzip"}}, ""},
  };
  for (const auto& c : cases) {
    const auto bridge = Send<Buffer>();
    EXPECT_FALSE(bridge->isDone());
    EXPECT_EQ(bridge->downloadHandler->data(), nullptr);
    plugin.Answer(kUrl, 200, c.reply, c.headers);
    Finish(*bridge);
    EXPECT_THAT(bridge->downloadHandler->data(), Pointee(c.body));
    EXPECT_EQ(bridge->responseCode(), 200);
    EXPECT_FALSE(bridge->isNetworkError());
  }
}

TEST_F(WebRequestBridgeTest, ABodyThatDoesNotUnpackIsANetworkError) {
  const std::string packed = Gzip(std::string(1000, 'x'));
  for (const std::string& reply :
       {std::string("<html>"), packed.substr(0, 15), Gzip(std::string(65 << 20, 'x'))}) {
    const auto bridge = Send<Buffer>();
    plugin.Answer(kUrl, 200, reply, {{"Content-Encoding", "gzip"}});
    Finish(*bridge);
    EXPECT_TRUE(bridge->isNetworkError());
    EXPECT_EQ(bridge->responseCode(), Mhttp::Plugin::kConnectionBroken);
  }
}

TEST_F(WebRequestBridgeTest, ADownloadIsCachedAndServedWithoutANewRequest) {
  const auto first = Send<Cacheable>();
  plugin.Answer(kUrl, 200, "tile");
  Finish(*first);
  EXPECT_THAT(first->downloadHandler->data(), Pointee(std::string("tile")));
  EXPECT_THAT(plugin.TakeSent(), ElementsAre(kUrl));

  const auto second = Send<Cacheable>();
  Finish(*second);
  EXPECT_THAT(second->downloadHandler->data(), Pointee(std::string("tile")));
  EXPECT_EQ(second->responseCode(), 200);
  EXPECT_THAT(plugin.TakeSent(), ElementsAre());

  second->RejectCachedFile();
  const auto third = Send<Cacheable>();
  EXPECT_THAT(plugin.TakeSent(), ElementsAre(kUrl));
}

TEST_F(WebRequestBridgeTest, FailuresAreNeverCachedButTheirPageIsDelivered) {
  for (const std::string url : {"http://map/1", "http://master/Item.pbf"}) {
    const auto bridge = Send<Cacheable>(url);
    plugin.Answer(url, 503, "maintenance");
    Finish(*bridge);
    EXPECT_EQ(bridge->responseCode(), 503);
    EXPECT_THAT(bridge->downloadHandler->data(), Pointee(std::string("maintenance")));
    EXPECT_FALSE(FileCache::HasCache(url));
  }
}

TEST_F(WebRequestBridgeTest, AFileRemovedBeforeItWasReadIsA503) {
  const auto bridge = Send<Cacheable>();
  plugin.Answer(kUrl, 200, "tile");
  std::filesystem::remove(FileCache::GetCacheFilePath(kUrl));
  Finish(*bridge);
  EXPECT_EQ(bridge->responseCode(), 503);
  EXPECT_EQ(bridge->error(), "force set error status:503");
}

TEST_F(WebRequestBridgeTest, ExpiryIsTheDateOfTheReplyPlusMaxAgeOrAYearFromNow) {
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
    const auto bridge = Send<Buffer>();
    plugin.Answer(kUrl, 200, "", c.headers);
    Finish(*bridge);
    const auto expire = CacheableDownloadHandler::GetExpireFrom(*bridge);
    if (c.expire) {
      EXPECT_EQ(expire, *c.expire);
    } else {
      EXPECT_LT(std::chrono::abs(expire - year), 1min);
    }
  }
}

TEST_F(WebRequestBridgeTest, HttpErrorsLieOutside200To300) {
  for (const auto& [code, isError] :
       {std::pair(199, true), {200, false}, {300, false}, {301, true}, {404, true}}) {
    const auto bridge = Send<Buffer>();
    plugin.Answer(kUrl, code);
    Finish(*bridge);
    EXPECT_EQ(bridge->isHttpError(), isError) << code;
  }
}

TEST_F(WebRequestBridgeTest, CollectingAndReleasingShareTenCallsAFrame) {
  std::vector<std::unique_ptr<WebRequestBridge>> bridges;
  for (int i = 0; i < 12; ++i) bridges.push_back(Send<Buffer>());
  for (int i = 0; i < 12; ++i) plugin.Answer(kUrl);
  const auto done = [&] {
    return std::count_if(bridges.begin(), bridges.end(), [](const auto& b) { return b->isDone(); });
  };
  Client::Update();
  EXPECT_EQ(done(), 10);
  EXPECT_EQ(plugin.collectingCalls, 10);
  Client::Update();
  EXPECT_EQ(done(), 12);

  bridges.clear();
  EXPECT_EQ(plugin.held(), 12u);
  for (int frame = 0; frame < 2; ++frame) {
    plugin.collectingCalls = 0;
    Client::Update();
    EXPECT_LE(plugin.collectingCalls, 10);
  }
  EXPECT_EQ(plugin.held(), 0u);
}

TEST_F(WebRequestBridgeTest, AnAbortedTransferIsReleasedOnce) {
  auto bridge = Send<Buffer>();
  bridge->Abort();
  bridge->Abort();
  Client::Update();
  bridge = nullptr;
  Client::Update();
  EXPECT_EQ(plugin.held(), 0u);
}

}  // namespace
