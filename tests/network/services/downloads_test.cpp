#include <gmock/gmock.h>

#include "engine/render/picture.h"
#include "masterdata/store/folder_source.h"
#include "masterdata/tables/players.h"
#include "network/services/downloads.h"
#include "network/services/notes.h"
#include "tests/framework/cache/temp_cache.h"
#include "tests/masterdata/store/add_database.h"
#include "tests/network/request/offline.h"
#include "tests/network/services/player.h"

namespace {

using namespace services;
using std::make_shared;
using testing::ElementsAre;
using testing::IsEmpty;
using Tile = GeomapBlock::Tile;
using TextureRef = std::shared_ptr<engine::Texture>;

TEST(Downloads, OfTheMap) {
  Player game;
  const auto tile = [&](int zoom, int x, int y) {
    return game.Ask<Tile>([=](auto then) { make_shared<GeomapBlock>()->Request(zoom, x, y, then); });
  };
  EXPECT_EQ(tile(15, 29102, 12903)->blocks.size(), BlocksOfTown().size());
  EXPECT_EQ(tile(15, 1, 1), nullptr) << "beyond the map";

  const auto picture = [&](int zoom, int x, int y) {
    return game.Ask<TextureRef>([=](auto then) { make_shared<RasterImage>()->Request(zoom, x, y, then); });
  };
  EXPECT_NE(picture(2, 5, -1), nullptr) << "wraps around";
  EXPECT_EQ(picture(18, 1, 1), nullptr) << "there is none";
}

TEST(Downloads, OfPictures) {
  Player game;
  EXPECT_NE(game.Ask<TextureRef>([](auto then) { make_shared<SpotImage>()->Request("a b+c", then); }),
            nullptr);
  const std::string address = network::NetworkConfig::GetResourceEndpoint() + "/spots/a%20b%2Bc.jpg";
  const auto web = [&](const std::string& url, auto onFailure) {
    return game.Ask<std::string>([=](auto then) {
      make_shared<WebImage>()->Request(
          url, [then](const std::string& from, const TextureRef&) { then(from); }, [=] { onFailure(then); });
    });
  };
  const auto sayNo = [](auto then) { then("no"); };
  EXPECT_EQ(web(address, sayNo), address);
  for (const char* url : {"ftp://127.0.0.1/a.png", "file:///etc/passwd", ""})
    EXPECT_EQ(web(url, sayNo), "no");

  // If a picture doesn't exist or can't be loaded, the game goes on without it.
  for (const int status : {404, 503}) {
    game.server.Misbehave({.path = "/spots/none", .times = 1 << 30, .status = status});
    EXPECT_EQ(game.Ask<TextureRef>([](auto then) { make_shared<SpotImage>()->Request("none", then); }),
              nullptr);
    EXPECT_EQ(web(network::NetworkConfig::GetResourceEndpoint() + "/spots/none.jpg", sayNo), "no");
    game.server.Behave();
  }
}

TEST(Downloads, OfTheMasterData) {
  Player game;
  MasterDataSource server;
  masterdata::FolderSource local(MASTERDATA_FOLDER);
  masterdata::Database& tables = AddDatabase({server, local, nullptr});
  game.server.Misbehave({.path = "PlayerRank.pbf", .times = 2, .status = 503});
  tables.LoadMasterData();
  game.RunUntil([&] { return tables.ready(); });
  EXPECT_EQ(tables.GetPlayerRank(1)->playerCircle, 30);
  EXPECT_THAT(tables.failures(), IsEmpty());
}

// A damaged file must neither stay in the cache nor count as an empty one.
TEST(Downloads, ADamagedOneIsLoadedAgain) {
  const std::vector<std::uint8_t> png = engine::EncodePng(engine::Texture(2, 2));
  const struct {
    std::string url, damaged, good;
    int times;  // how often the file arrives damaged
    std::function<void(std::function<void(bool isThere)>)> ask;
  } cases[] = {
      {"tiles/15/1/2", "\xff<html>", "", 3,
       [](auto came) {
         make_shared<GeomapBlock>()->Request(15, 1, 2, [=](const Tile& t) { came(t && t->blocks.empty()); });
       }},
      {"maps/15/1/2",
       "<html>",
       {png.begin(), png.end()},
       1,
       [](auto came) {
         make_shared<RasterImage>()->Request(15, 1, 2, [=](const TextureRef& t) { came(t != nullptr); });
       }},
      {"api/my/tiles/15/1/2", R"({"data":null})", R"({"data":{"notes":[]}})", 3,
       [](auto came) { make_shared<MyTiles>()->Get(15, 1, 2, [=](const auto&) { came(true); }); }},
  };
  for (const auto& [path, damaged, good, times, ask] : cases) {
    SCOPED_TRACE(path);
    OfflineClient game;
    TempCache cache;
    const std::string url = "http://game/" + path;
    std::optional<bool> isThere;
    ask([&](bool value) { isThere = value; });
    const auto answer = [&](const std::string& bytes) {
      std::vector<std::string> sent;
      game.RunUntil([&] { return !(sent = game.plugin.TakeSent()).empty(); });
      EXPECT_THAT(sent, ElementsAre(url));
      game.plugin.Answer(url, 200, bytes,
                         {{"date", "Sun, 06 Nov 2044 08:49:37 GMT"}, {"cache-control", "max-age=600"}});
    };
    for (int i = 0; i < times; ++i) answer(damaged);
    EXPECT_FALSE(isThere);
    answer(good);
    game.RunUntil([&] { return isThere.has_value(); });
    EXPECT_TRUE(*isThere);
  }
}

}  // namespace
