#include <fmt/format.h>
#include <gmock/gmock.h>

#include <fstream>

#include "app/flow/scene_loader.h"
#include "app/resources/resource.h"
#include "server/game_server.h"
#include "tests/app/resources/bundle_server.h"
#include "tests/framework/cache/temp_cache.h"
#include "tests/framework/connection/live_connection.h"

namespace app {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Word = std::shared_ptr<std::string>;

struct AssetBundlesTest : testing::Test {
  AssetBundlesTest() {
    engine::Catalogue::Current().AddFolder<std::string>(
        "Words/", [](std::string_view path) { return std::make_shared<std::string>(path.substr(6)); });
    bundles.cache = BundleCache(disk.path / "bundles");
  }
  void Start(const std::string& url) {
    errors.clear();
    bundles.InitializeAssetBundle(
        url, "AssetBundles", {}, [this](const std::string& name) { loaded.push_back(name); },
        [this](const std::string&, const std::exception& error, std::function<void()> again) {
          errors.push_back(error.what());
          retry = std::move(again);
        });
    live.RunUntil([&] { return bundles.isInitialized() || !errors.empty(); });
  }
  void Load(const std::string& path) {
    Resource::Load<std::string>(path, [this](const Word& word) {
      words.push_back(word ? *word : "nothing");
      held.push_back(word);
    });
  }
  void Await(std::size_t count) {
    live.RunUntil([&] { return words.size() >= count; });
    for (int frame = 0; frame < 5; ++frame) live.engine.Step(0);
  }

  TempCache files;
  engine::TempFolder disk;
  LiveConnection live;
  AssetBundleManager& bundles = engine::Object::Create("bundles").Add<AssetBundleManager>();
  ResourceLoader& resources = engine::Object::Create("resources").Add<ResourceLoader>();
  BundleServer server;
  std::vector<std::string> loaded, errors, words;
  std::vector<Word> held;
  std::function<void()> retry;
};

TEST_F(AssetBundlesTest, ResourceComesFromItsBundleOrItsFoldersOrTheGame) {
  engine::Catalogue::Current().AddFolder<std::string>(
      "Other/", [](auto) { return std::make_shared<std::string>("wrong"); });
  server.Add("other/whole", {"Words/of a bundle"});
  server.Add("other", {"Words/Part", "Words/Whole"});
  server.Add("empty", {});
  Start(server.url());
  EXPECT_EQ(bundles.bundleCount(), 3u);
  const struct {
    const char *path, *word;
  } kCases[] = {{"Words/Own", "Own"}, {"Other/Part", "Part"}, {"Empty/Thing", "nothing"}};
  for (const auto& c : kCases) {
    Load(c.path);
    Await(1);
    EXPECT_THAT(std::exchange(words, {}), ElementsAre(c.word)) << c.path;
  }
  // A bundle that is named like the path takes precedence, even if it lacks the asset.
  Load("Other/Whole");
  Await(1);
  EXPECT_THAT(words, ElementsAre("nothing"));
}

TEST_F(AssetBundlesTest, OneDownloadForAllAndNoneWhileItIsInUse) {
  server.Add("pack", {"Words/a", "Words/b"}, {"shared"});
  server.Add("shared", {});
  Start(server.url());
  bundles.LoadAssetBundle("pack");  // the requests below join this download
  EXPECT_EQ(bundles.waitingCount(), 2u);
  Load("Pack/a");
  Load("Pack/b");
  Await(2);
  EXPECT_THAT(words, ElementsAre("a", "b"));
  bundles.cache.Clear();
  held.pop_back();
  Load("Pack/a");
  EXPECT_EQ(words.size(), 3u);  // already loaded when the call returns
  EXPECT_EQ(server.TakeRequests("pack"), 1);
  EXPECT_EQ(server.TakeRequests("shared"), 1);
  held.clear();
  Load("Pack/a");
  Await(4);
  EXPECT_EQ(server.TakeRequests("pack"), 1);
}

TEST_F(AssetBundlesTest, FailuresAreToldAndTriedAgainWhenAskedTo) {
  server.Add("pack", {"Words/a"});
  const struct {
    const char* bundle;
    int status;
    const char *body, *error;
  } kCases[] = {{"AssetBundles", 503, "busy", "[AssetBundleManager3]"},
                {"AssetBundles", 200, "<html>", "[AssetBundleManager4]"},
                {"AssetBundles", 200, R"({"assets":[]})", "no manifest"},
                {"pack", 404, "", "responseCode: 404"},
                {"pack", 200, R"({"assets":["Words/x"]})", "another hash"}};
  for (const auto& c : kCases) server.Fault(c.bundle, c.status, c.body);
  Start(server.url());
  for (const auto& c : kCases) {
    live.RunUntil([&] { return !errors.empty(); });
    ASSERT_THAT(std::exchange(errors, {}), ElementsAre(AllOf(HasSubstr(c.error), HasSubstr(c.bundle))));
    std::exchange(retry, nullptr)();
    if (c.error != std::string("no manifest")) continue;
    live.RunUntil([&] { return bundles.isInitialized(); });
    Load("Pack/a");
    Load("Pack/a");
  }
  Await(2);
  EXPECT_THAT(words, ElementsAre("a", "a"));
  EXPECT_THAT(loaded, ElementsAre("AssetBundles", "pack"));
}

TEST_F(AssetBundlesTest, FinalisedManagerForgetsWhatWasUnderWay) {
  server.Add("pack", {"Words/a"});
  server.Fault("pack", 500, "");
  Start(server.url());
  Load("Pack/a");
  live.RunUntil([&] { return !errors.empty(); });
  Load("Pack/a");
  bundles.FinalizeAssetBundle();
  EXPECT_FALSE(bundles.isInitialized());
  retry();
  EXPECT_EQ(bundles.waitingCount(), 0u);
  Start(server.url());  // the game is restarted
  Load("Pack/a");
  Await(1);
  EXPECT_THAT(words, ElementsAre("a"));
}

TEST_F(AssetBundlesTest, DiskServesOnlyWholeFilesOfTheSameVersion) {
  server.Add("pack", {"Words/a"});
  Start(server.url());
  const auto fetch = [&] {
    loaded.clear();
    bundles.LoadAssetBundle("pack");
    live.RunUntil([&] { return !loaded.empty(); });
    return server.TakeRequests("pack");
  };
  EXPECT_EQ(fetch(), 1);
  EXPECT_EQ(fetch(), 0);
  for (const auto& file : std::filesystem::directory_iterator(disk.path / "bundles")) {
    std::filesystem::resize_file(file, 5);
  }
  EXPECT_EQ(fetch(), 1);
  bundles.cache.Clear();
  EXPECT_EQ(fetch(), 1);

  bundles.FinalizeAssetBundle();
  server.Add("pack", {"Words/b"});
  Start(server.url() + "/");
  EXPECT_EQ(fetch(), 0);  // the manifest has the same address, so the old one comes from the disk
  framework::FileCache::ClearCacheAll();
  bundles.FinalizeAssetBundle();
  Start(server.url());
  EXPECT_EQ(fetch(), 1);
}

TEST_F(AssetBundlesTest, PreferredVariantStandsForAll) {
  for (const char* name : {"icons.small", "icons.large", "icons.old", "sounds.small"}) {
    server.Add(name, {std::string("Words/") + name});
  }
  Start(server.url());
  const struct {
    std::vector<std::string> variants;
    const char* word;
  } kCases[] = {{{}, "icons.small"}, {{"huge", "large", "small"}, "icons.large"}, {{"huge"}, "icons.small"}};
  for (const auto& c : kCases) {
    bundles.variants = c.variants;
    bundles.LoadAssetAsync<std::string>("icons.small", "icons",
                                        [&](const Word& word) { words.push_back(*word); });
    Await(1);
    EXPECT_THAT(std::exchange(words, {}), ElementsAre(c.word));
  }
}

TEST_F(AssetBundlesTest, SceneOfABundle) {
  engine::Catalogue::Current().AddTemplate("Scenes/Cave", [](engine::Object&) {});
  engine::Object::Create("scenes").Add<SceneLoader>();
  server.Add("cave.bundle", {"Scenes/Cave"});
  Start(server.url());
  bool there = false;
  bundles.LoadLevelAsync("cave.bundle", "Cave", true, [&] { there = true; });
  live.RunUntil([&] { return there; });
  EXPECT_NE(live.engine.Find("Cave"), nullptr);
}

TEST_F(AssetBundlesTest, ThereIsMoreUntilAllLiesOnTheDisk) {
  server.Add("pack", {"Words/a"});
  server.Add("other", {});
  EXPECT_FALSE(bundles.HasMore()) << "as far as anybody knows";
  Start(server.url());
  bundles.LoadAssetBundle("pack");
  live.RunUntil([&] { return std::ranges::count(loaded, "pack") == 1; });
  EXPECT_TRUE(bundles.HasMore());
  bundles.LoadAssetBundleAll();
  live.RunUntil([&] { return std::ranges::count(loaded, "other") == 1; });
  EXPECT_FALSE(bundles.HasMore());
}

// Banners of events and offers are pictures from the game server.
TEST_F(AssetBundlesTest, PicturesOfTheGameServerAreKeptOnceTheyWereSeen) {
  const std::string banner = "Textures/EventBanner/walk_together";
  std::optional<server::GameServer> game;
  game.emplace(server::Settings{.masterdata = MASTERDATA_FOLDER});
  Start(game->address() + "/bundles/android/1");
  std::shared_ptr<engine::Texture> picture;
  const auto show = [&] {
    picture = nullptr;
    Resource::Load<engine::Texture>(banner, [&](const auto& loaded) { picture = loaded; });
    live.RunUntil([&] { return picture != nullptr; });
  };
  show();
  EXPECT_GT(picture->width, 900);
  EXPECT_TRUE(bundles.HasMore()) << "the settings offer the others";
  game.reset();
  show();
  EXPECT_THAT(errors, IsEmpty());
}

}  // namespace
}  // namespace app
