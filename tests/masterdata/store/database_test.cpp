#include "masterdata/store/database.h"

#include <gmock/gmock.h>

#include "masterdata/forms/local_binary.h"
#include "masterdata/forms/message.h"
#include "masterdata/forms/text.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/support/log_guard.h"

using namespace masterdata;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

const std::string kEmptyLocal(4, '\0');
constexpr int kLiveTables = boost::mp11::mp_size<LiveRows>::value;

struct DatabaseTest : testing::Test {
  DatabaseTest() { store.LoadLocal(); }

  void LoadLocal() {
    local.Answer("MasterData/Sound", kEmptyLocal);
    local.Answer("MasterData/DebugBlockAttribute", kEmptyLocal);
    local.Answer("MasterData/TextColorDefine", kEmptyLocal);
  }
  template <class Row>
  void Answer(const std::string& text) {
    server.Answer(TableName<Row>() + ".pbf", WriteMessage(ReadText<Row>(text)));
  }

  FakeSource server, local;
  int now = 1000;
  Database store{{server, local, [this] { return now; }}};
};

std::vector<int> Ids(const auto& rows) {
  std::vector<int> ids;
  for (const auto& row : rows) ids.push_back(row->id);
  return ids;
}

TEST_F(DatabaseTest, ComesUpInTwoStepsWithRepliesInAnyOrder) {
  EXPECT_EQ(store.requestCount(), 3);
  local.Answer("MasterData/TextColorDefine",
               WriteLocal(ReadText<TextColorDefine>("id\tcolor16\nred\tE84A3C\n")));
  local.Answer(
      "MasterData/DebugBlockAttribute",
      WriteLocal(ReadText<DebugBlockAttribute>("id\tblockAttributeId\tname\na\t12\tATTRIBUTE_PARK\n")));
  EXPECT_FALSE(store.readyLocal());
  local.Answer("MasterData/Sound", kEmptyLocal);
  EXPECT_TRUE(store.readyLocal());
  EXPECT_EQ(store.textColorDefineDictionary().Find("red")->color16, "E84A3C");
  EXPECT_EQ(store.GetDebugBlockAttributeName(12), "ATTRIBUTE_PARK");
  EXPECT_EQ(store.GetDebugBlockAttributeName(13), "");

  store.LoadMasterData();
  EXPECT_EQ(store.requestCount(), kLiveTables);
  EXPECT_EQ(store.GetPlayerRank(7), nullptr) << "look-ups before the table is there find nothing";
  Answer<PlayerRank>("id\trank\n1\t7\n2\t3\n");
  EXPECT_EQ(store.loadedCount(), 1);
  EXPECT_FALSE(store.ready());
  server.AnswerAllEmpty();
  EXPECT_TRUE(store.ready());
  EXPECT_EQ(store.GetPlayerRank(7)->id, 1);
  EXPECT_EQ(store.playerRankDictionary().begin()->rank, 7) << "file order";

  const auto kept = store.GetPlayerRank(3);
  store.Unload();
  EXPECT_EQ(kept->id, 2) << "a reader may keep its row";
}

TEST_F(DatabaseTest, ADamagedCachedFileIsReplacedByAFreshOne) {
  LoadLocal();
  store.LoadMasterData();
  Answer<Skin>("id\n4\n4\n");
  EXPECT_THAT(server.forgotten, ElementsAre("Skin.pbf"));
  EXPECT_EQ(store.loadedCount(), 0);
  Answer<Skin>("id\n4\n5\n");
  server.AnswerAllEmpty();
  EXPECT_TRUE(store.ready());
  EXPECT_THAT(store.failures(), IsEmpty());
  EXPECT_NE(store.GetSkin(5), nullptr);
}

// A table may break rules that go beyond the file format. This makes only that table fail, not the database.
TEST_F(DatabaseTest, TellsWhichTableFailedAndTriesAgainWhenAsked) {
  LoadLocal();
  store.LoadMasterData();
  {
    ExpectError damaged("Common.pbf failed with 1002"), category("AchievementUnlock.pbf"),
        offline("Term.pbf failed with 1004: no route");
    for (int i = 0; i < 2; ++i) {
      Answer<Common>("id\tconstantName\n1\tA\n2\tA\n");
      Answer<AchievementUnlock>("id\tcategory\n1\t6\n");
    }
    server.Fail("Term.pbf", 1004, "no route");
  }
  server.AnswerAllEmpty();
  EXPECT_FALSE(store.ready());
  ASSERT_EQ(store.failures().size(), 3u);
  EXPECT_EQ(store.failures()[0].table, "Common.pbf");
  EXPECT_EQ(store.failures()[0].reason, "two rows have the key \"A\"");
  EXPECT_EQ(store.failures()[2].code, 1004);

  store.Retry();
  EXPECT_THAT(store.failures(), IsEmpty());
  EXPECT_EQ(server.waiting.size(), 3u);
  server.AnswerAllEmpty();
  EXPECT_TRUE(store.ready());
  EXPECT_EQ(store.loadedCount(), kLiveTables);
}

TEST_F(DatabaseTest, AMissingLocalTableIsAFailureToo) {
  ExpectError expected("MasterData/Sound");
  local.Fail("MasterData/Sound", 1002, "there is no such file");
  EXPECT_EQ(store.failures()[0].table, "MasterData/Sound");
}

TEST_F(DatabaseTest, AnswersAfterItsEndAreDropped) {
  store.Unload();
  LoadLocal();
  EXPECT_EQ(store.loadedCount(), 0);
}

TEST_F(DatabaseTest, LoadsTheLiveTablesFromTheGamesFolderWhenToldTo) {
  LoadLocal();
  Database::DebugSetting::useLocalMasterData = true;
  store.LoadMasterData();
  Database::DebugSetting::useLocalMasterData = false;
  EXPECT_THAT(server.fetched, IsEmpty());
  local.Answer("MasterData/StampRallies", WriteLocal(ReadText<StampRallies>("id\n9\n")));
  while (!local.waiting.empty()) local.Answer(local.waiting.begin()->first, kEmptyLocal);
  EXPECT_TRUE(store.ready());
  EXPECT_EQ(store.stampRalliesDictionary().size(), 1u);
}

TEST_F(DatabaseTest, LooksRowsUpByTheirLimits) {
  LoadLocal();
  store.LoadMasterData();
  Answer<PlayerRank>("id\trank\trankExp\n1\t1\t10\n2\t2\t100\n3\t3\t100\n4\t4\t250\n");
  Answer<HarvestEarning>("id\tstartTime\tendTime\n1\t1000\t3000\n2\t2000\t4000\n3\t5000\t5000\n");
  Answer<EventBanner>(
      "id\tplacement\tstart\tend\n1\tachievement\t1001\t\n2\tachievement\t\t999\n3\tstamprally\t\t\n"
      "4\tachievement\t1000\t1000\n5\tachievement\t\t\n");
  Answer<Message>(
      "id\teventType\tplatform\tplayerRankGte\tplayerRankLte\tstart\tend\n1\t2\t2\t5\t5\t\t\n2\t2\t1\t5\t5\t"
      "\t\n"
      "3\t2\t0\t1\t9\t1000\t1000\n4\t2\t0\t6\t9\t\t\n5\t3\t0\t5\t5\t\t\n6\t2\t0\t1\t9\t\t999\n");
  Answer<OpItemShopList>("id\tproductId\n1\tother\n2\twow\n3\twow\n");
  Answer<AchievementUnlock>("id\tcategory\n1\t5\n2\t0\n3\t5\n");
  Answer<HelpArticle>("id\tplacement\n1\t3\n2\t3\n");
  server.AnswerAllEmpty();

  const auto rank = [&](std::int64_t exp) {
    const auto row = store.CalculatePlayerRank(exp);
    return row ? row->rank : 0;
  };
  EXPECT_THAT((std::vector{rank(9), rank(10), rank(99), rank(100), rank(250), rank(9999)}),
              ElementsAre(0, 1, 1, 3, 4, 4));

  const auto period = [&](int time) {
    const auto row = store.GetHarvestEarning(time);
    return row ? row->id : 0;
  };
  EXPECT_THAT(
      (std::vector{period(999), period(1000), period(2999), period(3000), period(4000), period(5000)}),
      ElementsAre(0, 1, 1, 2, 0, 0));

  EXPECT_EQ(store.GetEventBanner("achievement")->id, 4);
  now = 1002;
  EXPECT_EQ(store.GetEventBanner("achievement")->id, 1);
  now = 1000;
  EXPECT_EQ(store.GetEventBanner("elsewhere"), nullptr);
  EXPECT_THAT(Ids(store.GetMessage(2, 5)), ElementsAre(1, 3));
  EXPECT_THAT(Ids(store.GetMessage(2, 6)), ElementsAre(3, 4));
  EXPECT_EQ(store.GetOpItemShopList("wow")->id, 2);
  EXPECT_THAT(Ids(store.GetAchievementUnlockData(5)), ElementsAre(1, 3));
  EXPECT_EQ(store.GetHelpArticle(3)->id, 1);
}

}  // namespace
