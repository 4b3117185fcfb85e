#include "save/user_data.h"

#include <gmock/gmock.h>

#include <cctype>
#include <map>
#include <set>

#include "engine/files/files.h"
#include "engine/services/services.h"
#include "framework/text/sha256.h"
#include "tests/engine/services/temp_folder.h"

namespace {

using save::UserData;
using save::UserDataUtilities;
using testing::HasSubstr;
using testing::Not;
using Values = std::map<std::string, engine::Preferences::Value, std::less<>>;

struct UserDataTest : testing::Test {
  UserDataTest() { Start(); }
  ~UserDataTest() override { user.Close(); }

  // The app starts anew on the same device.
  bool Start() {
    if (services != nullptr) user.Close();
    services = std::make_unique<engine::Services>(
        engine, engine::Services::Options{.app = "walkmap", .version = "1.1.1.374", .dataDir = folder.path});
    return user.Load();
  }
  engine::Preferences& preferences() { return *services->preferences; }

  engine::TempFolder folder;
  engine::Engine engine;
  std::unique_ptr<engine::Services> services;
  UserData& user = UserData::instance();
};

TEST_F(UserDataTest, AFirstStartWritesNothing) {
  EXPECT_EQ(user.uuid.size(), 36u);
  EXPECT_FALSE(user.singleSwipeRotate2D);
  EXPECT_TRUE(user.singleSwipeRotate3D);
  EXPECT_FALSE(preferences().Has("VERSION"));
  EXPECT_FALSE(services->secrets->Has("LAST_LOGIN_UUID"));
}

TEST_F(UserDataTest, ComesBackAsItWasSaved) {
  user.accountId = "account";
  user.SetAccountSecretKey("account secret");
  user.playerId = "player";
  user.SetSecretKey("player secret");
  user.uuid = "session";
  user.autoSleep = user.nightMode = false;
  user.seVolume = 0.25f;
  user.remoteModeQmpLimit = 300;
  user.fieldBGMSoundId = "BGM_FIELD_02";
  user.lastLoginDateTime =
      std::chrono::local_days(std::chrono::year(2026) / 1 / 31) + std::chrono::seconds(3661);
  user.SetMessageHistory(7);
  user.SetMessageHistory(5);
  user.AddTutorialRequest(2);
  user.AddTutorialRequest(1);
  user.SetGuestLoginBlocked(true);
  user.Save();
  const auto login = user.lastLoginDateTime;

  ASSERT_TRUE(Start());
  EXPECT_EQ(user.accountSecretKey() + user.secretKey() + user.uuid, "account secretplayer secretsession");
  EXPECT_EQ(user.accountId + user.playerId, "accountplayer");
  EXPECT_FALSE(user.autoSleep || user.nightMode);
  EXPECT_EQ(user.seVolume, 0.25f);
  EXPECT_EQ(user.remoteModeQmpLimit, 300);
  EXPECT_EQ(user.fieldBGMSoundId, "BGM_FIELD_02");
  EXPECT_EQ(user.lastLoginDateTime, login);
  EXPECT_TRUE(user.CheckMessageHistory(7) && user.CheckMessageHistory(5));
  EXPECT_EQ(user.GetTutorialRequest(), 1);
  EXPECT_TRUE(user.guestLoginBlocked());

  const auto plain = engine::ReadFile(services->folders.settings / "preferences.json");
  ASSERT_TRUE(plain);
  EXPECT_THAT(*plain, Not(HasSubstr("secret")));
  EXPECT_THAT(*plain, Not(HasSubstr("session")));
  EXPECT_EQ(preferences().Get<std::string>("MESSAGE_HISTORY_LIST"), R"({"historyList":[7,5]})");
  EXPECT_EQ(preferences().Get<std::string>("TUTORIAL_REQUEST_LIST"), R"({"requestList":[1,2]})");
}

TEST_F(UserDataTest, ReadsWhatEarlierVersionsWrote) {
  preferences().Set("VERSION", 1);
  preferences().Set("SECRET_KEY", "player secret");
  preferences().Set("PAINT_VIBERATE_MODE", 5);
  preferences().Set("AGE", 41);
  preferences().Set("VISIT_WALK_STONE_SHOP_LIST", "{broken");
  preferences().Set("LAST_LOGIN_DATE_TIME", "1/31/2026 1:01:01 PM");
  preferences().Flush();
  ASSERT_TRUE(Start());
  EXPECT_EQ(user.secretKey(), "player secret");
  EXPECT_FALSE(preferences().Has("SECRET_KEY"));
  EXPECT_EQ(services->secrets->Get("SECRET_KEY"), "player secret");
  EXPECT_TRUE(user.paintViberateMode);
  EXPECT_TRUE(user.singleSwipeRotate2D) << "there was no choice then";
  EXPECT_EQ(user.age(), 20);
  EXPECT_TRUE(user.CheckWalkStoneShopSaleList({1}));
  EXPECT_EQ(user.lastLoginDateTime,
            std::chrono::local_days(std::chrono::year(2026) / 1 / 31) + std::chrono::seconds(13 * 3600 + 61));
  user.Save();
  EXPECT_EQ(preferences().Get<std::int32_t>("AGE"), 41);

  preferences().Set("VERSION", 2);
  EXPECT_FALSE(user.Load());
}

TEST_F(UserDataTest, ALateSaveAfterTheTeardownKeepsTheAccount) {
  user.playerId = "player";
  user.SetSecretKey("secret");
  user.Save();
  user.Close();
  user.SetPlayerRank(3);  // a callback that comes late
  user.Save();
  ASSERT_TRUE(user.Load());
  EXPECT_EQ(user.playerId + user.secretKey(), "playersecret");
}

TEST_F(UserDataTest, ResetForgetsTheAccountAndKeepsSomeSettings) {
  user.playerId = "player";
  user.SetSecretKey("secret");
  user.visibleFlag = user.nightMode = false;
  user.SetGuestLoginBlocked(true);
  user.Save();
  user.Reset();
  EXPECT_FALSE(services->secrets->Has("SECRET_KEY"));
  EXPECT_FALSE(user.guestLoginBlocked());
  Start();
  EXPECT_EQ(user.playerId + user.secretKey(), "");
  EXPECT_EQ(preferences().Get<std::int32_t>("VISIBLE_FLAG", 1), 0);
  EXPECT_FALSE(preferences().Has("NIGHT_MODE"));
}

TEST_F(UserDataTest, SecretsAreNeverReplacedUnasked) {
  user.SetSecretKey("a");
  user.SetSecretKey("a");
  EXPECT_THROW(user.SetSecretKey("b"), std::logic_error);
  user.SetAccountSecretKey("a");
  EXPECT_THROW(user.SetAccountSecretKey("a"), std::logic_error);
  user.RevokePlayerSecret();
  user.SetSecretKey("b");
  user.PrepareReconnectAccount();
  user.SetAccountSecretKey("b");
  EXPECT_TRUE(user.guestLoginBlocked());
}

TEST_F(UserDataTest, ProvesItsAccount) {
  user.accountId = "aoi";
  user.accountProvider = "Google";
  user.SetAccountSecretKey("secret");
  std::string hash = framework::Sha256(UserData::accountIdSalt + "aoi");
  for (char& c : hash) c = static_cast<char>(std::toupper(c));
  EXPECT_EQ(user.hashedAccountId(), hash);
  std::string nonce;
  const std::string signature = user.AccountSignature(nonce);
  EXPECT_EQ(signature, framework::Sha256("Google" + hash + "secret" + nonce));
  EXPECT_GT(std::stoll(nonce), 1'700'000'000'000) << "the device's clock, until the server's is known";
  EXPECT_EQ(user.GetSecureRandomBytesAsString(16).size(), 32u);
}

TEST_F(UserDataTest, TutorialsRunOneAfterTheOther) {
  EXPECT_FALSE(user.RequestTutorial(0));
  user.AddTutorialRequest(2);
  EXPECT_TRUE(user.RequestTutorial(1));
  EXPECT_EQ(user.tutorialKind(), 1);
  EXPECT_FALSE(user.RequestTutorial(1)) << "it is running";
  EXPECT_FALSE(user.RequestTutorial(2));
  user.EndTutorial();
  Start();
  EXPECT_TRUE(user.RequestTutorial(0));
  EXPECT_EQ(user.tutorialKind(), 2);
  user.EndTutorial();
  EXPECT_FALSE(user.RequestTutorial(0));
}

TEST_F(UserDataTest, ShopsShowWhatIsNewAndTheirBadgeAfterThreeDays) {
  EXPECT_FALSE(user.CheckConvenientFunctionSaleList({}));
  EXPECT_TRUE(user.CheckConvenientFunctionSaleList({1}));
  user.SetConvenientFunctionSaleList({1, 2});
  EXPECT_FALSE(user.CheckConvenientFunctionSaleList({2}));
  user.SetConvenientFunctionSaleList({2, 3});
  EXPECT_TRUE(user.CheckConvenientFunctionSaleList({1}));
  EXPECT_TRUE(user.CheckWalkStoneShopSaleList({2})) << "each has its own list";

  auto& clock = engine::Object::Create("clock").Add<framework::TimeManager>();
  constexpr std::int64_t kDay = 86'400'000, kNow = 20'000 * kDay;
  clock.SetUnixTimeMillisecond(kNow);
  EXPECT_TRUE(UserDataUtilities::ExistBadgeWalkStoneShop());
  UserDataUtilities::DeleteBadgeWalkStoneShop();
  EXPECT_EQ(user.visitWalkStoneShopTime, kNow / 1000);
  clock.SetUnixTimeMillisecond(kNow + 3 * kDay - 1000);
  EXPECT_FALSE(UserDataUtilities::ExistBadgeWalkStoneShop());
  clock.SetUnixTimeMillisecond(kNow + 3 * kDay);
  EXPECT_TRUE(UserDataUtilities::ExistBadgeWalkStoneShop());
}

// What a device holds, and how many more writes it lives to see.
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

TEST_F(UserDataTest, ACrashAtAnyMomentLeavesNoSecretWithAnotherPlayer) {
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
    user.SetPredecessorMigrate("old", "old secret");
    device.writesLeft = writes;
    try {
      user.SetPredecessorMigrate("new", "new secret");
    } catch (const Device::Gone&) {
    }
    device.writesLeft = 1000;
    start();
    found.insert(user.playerId + ":" + user.secretKey());
  }
  EXPECT_THAT(found, testing::UnorderedElementsAre("old:old secret", "old:", "new:", "new:new secret"));
}

}  // namespace
