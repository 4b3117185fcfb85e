#include "save/player_save.h"

#include <gmock/gmock.h>

#include <cctype>
#include <map>
#include <set>

#include "engine/files/files.h"
#include "engine/services/services.h"
#include "framework/clock/time_manager.h"
#include "framework/text/sha256.h"
#include "save/account.h"
#include "save/progress.h"
#include "save/settings.h"
#include "tests/engine/services/temp_folder.h"

namespace {

using save::PlayerSave;
using testing::HasSubstr;
using testing::Not;
using Values = std::map<std::string, engine::Preferences::Value, std::less<>>;

struct PlayerSaveTest : testing::Test {
  PlayerSaveTest() { Start(); }
  ~PlayerSaveTest() override { user.Close(); }

  // Restarts the app on the same device.
  bool Start() {
    if (services != nullptr) user.Close();
    services = std::make_unique<engine::Services>(
        engine, engine::Services::Options{.app = "walkmap", .version = "1.1.1.374", .dataDir = folder.path});
    return user.Load();
  }
  void Save() {
    user.account.Save();
    user.settings.Save();
    user.progress.Save();
  }
  engine::Preferences& preferences() { return *services->preferences; }

  engine::TempFolder folder;
  engine::Engine engine;
  std::unique_ptr<engine::Services> services;
  PlayerSave user;
};

TEST_F(PlayerSaveTest, AFirstStartWritesNothing) {
  EXPECT_EQ(user.account.uuid.size(), 36u);
  EXPECT_FALSE(user.settings.singleSwipeRotate2D);
  EXPECT_TRUE(user.settings.singleSwipeRotate3D);
  EXPECT_FALSE(preferences().Has("VERSION"));
  EXPECT_FALSE(services->secrets->Has("LAST_LOGIN_UUID"));

  user.account.Save();
  ASSERT_TRUE(Start());
  EXPECT_FALSE(user.settings.singleSwipeRotate2D) << "the first one ended before there were settings";
}

TEST_F(PlayerSaveTest, ComesBackAsItWasSaved) {
  user.account.accountId = "account";
  user.account.SetAccountSecretKey("account secret");
  user.account.playerId = "player";
  user.account.SetSecretKey("player secret");
  user.account.uuid = "session";
  user.settings.autoSleep = user.settings.nightMode = false;
  user.settings.seVolume = 0.25f;
  user.settings.remoteWalkingPointLimit = 300;
  user.settings.fieldBGMSoundId = "BGM_FIELD_02";
  user.progress.lastLoginDateTime =
      std::chrono::local_days(std::chrono::year(2026) / 1 / 31) + std::chrono::seconds(3661);
  user.progress.SetMessageHistory(7);
  user.progress.SetMessageHistory(5);
  user.progress.AddTutorialRequest(2);
  user.progress.AddTutorialRequest(1);
  user.account.SetGuestLoginBlocked(true);
  Save();
  const auto login = user.progress.lastLoginDateTime;

  ASSERT_TRUE(Start());
  EXPECT_EQ(user.account.accountSecretKey() + user.account.secretKey() + user.account.uuid,
            "account secretplayer secretsession");
  EXPECT_EQ(user.account.accountId + user.account.playerId, "accountplayer");
  EXPECT_FALSE(user.settings.autoSleep || user.settings.nightMode);
  EXPECT_EQ(user.settings.seVolume, 0.25f);
  EXPECT_EQ(user.settings.remoteWalkingPointLimit, 300);
  EXPECT_EQ(user.settings.fieldBGMSoundId, "BGM_FIELD_02");
  EXPECT_EQ(user.progress.lastLoginDateTime, login);
  EXPECT_TRUE(user.progress.CheckMessageHistory(7) && user.progress.CheckMessageHistory(5));
  EXPECT_EQ(user.progress.TakeTutorialRequest(), 1);
  EXPECT_TRUE(user.account.guestLoginBlocked());

  const auto plain = engine::ReadFile(services->folders.settings / "preferences.json");
  ASSERT_TRUE(plain);
  EXPECT_THAT(*plain, Not(HasSubstr("secret")));
  EXPECT_THAT(*plain, Not(HasSubstr("session")));
  EXPECT_EQ(preferences().Get<std::string>("MESSAGE_HISTORY_LIST"), R"({"historyList":[7,5]})");
  EXPECT_EQ(preferences().Get<std::string>("TUTORIAL_REQUEST_LIST"), R"({"requestList":[1,2]})");
}

TEST_F(PlayerSaveTest, ReadsWhatEarlierVersionsWrote) {
  user.Close();
  preferences().Set("VERSION", 1);
  preferences().Set("SECRET_KEY", "player secret");
  preferences().Set("PAINT_VIBERATE_MODE", 5);
  preferences().Set("AGE", 41);
  preferences().Set("VISIT_WALK_STONE_SHOP_LIST", "{broken");
  preferences().Set("LAST_LOGIN_DATE_TIME", "1/31/2026 1:01:01 PM");
  preferences().Flush();
  ASSERT_TRUE(Start());
  EXPECT_EQ(user.account.secretKey(), "player secret");
  EXPECT_FALSE(preferences().Has("SECRET_KEY"));
  EXPECT_EQ(services->secrets->Get("SECRET_KEY"), "player secret");
  EXPECT_TRUE(user.settings.paintVibrateMode);
  EXPECT_TRUE(user.settings.singleSwipeRotate2D) << "there was no choice then";
  EXPECT_EQ(user.settings.age(), 20);
  EXPECT_TRUE(user.progress.HasNewWalkStones({1}));
  EXPECT_EQ(user.progress.lastLoginDateTime,
            std::chrono::local_days(std::chrono::year(2026) / 1 / 31) + std::chrono::seconds(13 * 3600 + 61));
  Save();
  EXPECT_EQ(preferences().Get<std::int32_t>("AGE"), 41);

  preferences().Set("VERSION", 2);
  EXPECT_FALSE(user.Load());
}

TEST_F(PlayerSaveTest, ALateSaveAfterTheTeardownKeepsTheAccount) {
  user.account.playerId = "player";
  user.account.SetSecretKey("secret");
  Save();
  user.Close();
  user.progress.SetPlayerRank(3);  // a late callback, after the save was closed
  Save();
  ASSERT_TRUE(user.Load());
  EXPECT_EQ(user.account.playerId + user.account.secretKey(), "playersecret");
}

TEST_F(PlayerSaveTest, ResetForgetsTheAccountAndKeepsSomeSettings) {
  user.account.playerId = "player";
  user.account.SetSecretKey("secret");
  user.settings.visibleFlag = user.settings.nightMode = false;
  user.account.SetGuestLoginBlocked(true);
  Save();
  user.Reset();
  EXPECT_FALSE(services->secrets->Has("SECRET_KEY"));
  EXPECT_FALSE(user.account.guestLoginBlocked());
  Start();
  EXPECT_EQ(user.account.playerId + user.account.secretKey(), "");
  EXPECT_EQ(preferences().Get<std::int32_t>("VISIBLE_FLAG", 1), 0);
  EXPECT_FALSE(preferences().Has("NIGHT_MODE"));
}

TEST_F(PlayerSaveTest, SecretsAreNeverReplacedUnasked) {
  user.account.SetSecretKey("a");
  user.account.SetSecretKey("a");
  EXPECT_THROW(user.account.SetSecretKey("b"), std::logic_error);
  user.account.SetAccountSecretKey("a");
  EXPECT_THROW(user.account.SetAccountSecretKey("a"), std::logic_error);
  user.account.RevokePlayerSecret();
  user.account.SetSecretKey("b");
  user.account.PrepareReconnectAccount();
  user.account.SetAccountSecretKey("b");
  EXPECT_TRUE(user.account.guestLoginBlocked());
}

TEST_F(PlayerSaveTest, ProvesItsAccount) {
  user.account.accountId = "aoi";
  user.account.accountProvider = "Google";
  user.account.SetAccountSecretKey("secret");
  std::string hash = framework::Sha256(save::Account::accountIdSalt + "aoi");
  for (char& c : hash) c = static_cast<char>(std::toupper(c));
  EXPECT_EQ(user.account.hashedAccountId(), hash);
  std::string nonce;
  const std::string signature = user.account.AccountSignature(nonce);
  EXPECT_EQ(signature, framework::Sha256("Google" + hash + "secret" + nonce));
  EXPECT_GT(std::stoll(nonce), 1'700'000'000'000) << "the device's clock, until the server's is known";
  EXPECT_EQ(user.account.GetSecureRandomBytesAsString(16).size(), 32u);
}

TEST_F(PlayerSaveTest, TutorialsRunOneAfterTheOther) {
  EXPECT_FALSE(user.progress.RequestTutorial(0));
  user.progress.AddTutorialRequest(2);
  EXPECT_TRUE(user.progress.RequestTutorial(1));
  EXPECT_EQ(user.progress.tutorialKind(), 1);
  EXPECT_FALSE(user.progress.RequestTutorial(1)) << "it is running";
  user.progress.AddTutorialRequest(1);
  EXPECT_FALSE(user.progress.RequestTutorial(2));
  user.progress.EndTutorial();
  Start();
  EXPECT_TRUE(user.progress.RequestTutorial(0));
  EXPECT_EQ(user.progress.tutorialKind(), 2);
  user.progress.EndTutorial();
  EXPECT_FALSE(user.progress.RequestTutorial(0));
}

TEST_F(PlayerSaveTest, ShopsShowWhatIsNewAndTheirBadgeAfterThreeDays) {
  EXPECT_FALSE(user.progress.HasNewConvenientFunctions({}));
  EXPECT_TRUE(user.progress.HasNewConvenientFunctions({1}));
  user.progress.SetSeenConvenientFunctions({1, 2});
  EXPECT_FALSE(user.progress.HasNewConvenientFunctions({2}));
  user.progress.SetSeenConvenientFunctions({2, 3});
  EXPECT_TRUE(user.progress.HasNewConvenientFunctions({1}));
  EXPECT_TRUE(user.progress.HasNewWalkStones({2})) << "each has its own list";

  auto& clock = engine::Object::Create("clock").Add<framework::TimeManager>();
  constexpr std::int64_t kDay = 86'400'000, kNow = 20'000 * kDay;
  clock.SetUnixTimeMillisecond(kNow);
  EXPECT_TRUE(user.progress.ExistBadgeWalkStoneShop());
  user.progress.DeleteBadgeWalkStoneShop();
  EXPECT_EQ(user.progress.visitWalkStoneShopTime, kNow / 1000);
  clock.SetUnixTimeMillisecond(kNow + 3 * kDay - 1000);
  EXPECT_FALSE(user.progress.ExistBadgeWalkStoneShop());
  clock.SetUnixTimeMillisecond(kNow + 3 * kDay);
  EXPECT_TRUE(user.progress.ExistBadgeWalkStoneShop());
}

// The storage of a device that fails after a number of writes.
struct Device {
  struct Gone {};
  void Write() {
    if (writesLeft-- == 0) throw Gone();
  }
  Values plain, secret;
  int writesLeft = 1000;
};

class PreferencesOn : public engine::Preferences {
 public:
  explicit PreferencesOn(Device& device) : device_(device) { values_ = device.plain; }
  bool Flush() override {
    device_.Write();
    device_.plain = values_;
    return true;
  }

 private:
  Device& device_;
};

class SecretsOn : public engine::ProtectedStore {
 public:
  explicit SecretsOn(Device& device) : device_(device) {}
  bool Has(std::string_view key) const override { return device_.secret.contains(key); }
  std::string Get(std::string_view key) const override {
    return Has(key) ? std::get<std::string>(device_.secret.find(key)->second) : "";
  }
  bool Set(std::string_view key, std::string secret) override {
    device_.Write();
    device_.secret.insert_or_assign(std::string(key), std::move(secret));
    return true;
  }
  bool Delete(std::string_view key) override {
    device_.Write();
    device_.secret.erase(std::string(key));
    return true;
  }

 private:
  Device& device_;
};

TEST_F(PlayerSaveTest, ACrashAtAnyMomentLeavesNoSecretWithAnotherPlayer) {
  std::set<std::string> found;
  for (int writes = 0; writes < 12; ++writes) {
    Device device;
    const auto start = [&] {
      services->preferences = std::make_shared<PreferencesOn>(device);
      services->secrets = std::make_shared<SecretsOn>(device);
      user.Close();
      user.Load();
    };
    start();
    user.account.SetPredecessorMigrate("old", "old secret");
    device.writesLeft = writes;
    try {
      user.account.SetPredecessorMigrate("new", "new secret");
    } catch (const Device::Gone&) {
    }
    device.writesLeft = 1000;
    start();
    found.insert(user.account.playerId + ":" + user.account.secretKey());
    user.Close();
  }
  EXPECT_THAT(found, testing::UnorderedElementsAre("old:old secret", "old:", "new:", "new:new secret"));
}

}  // namespace
