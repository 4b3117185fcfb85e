#include "server/upgrade.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <array>

#include "framework/text/sha256.h"
#include "server/post.h"
#include "server/state_file.h"
#include "server/tables.h"
#include "server/town/town.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/server/walking_player.h"

namespace server {
namespace {

int64_t ExperienceOf(Store& store, std::string_view player) {
  auto row = store.Query("SELECT json_extract(record, '$.experience') FROM players WHERE id = ?", player);
  return row.Next() ? row.Number(0) : -1;
}

// Tests and new players have new worlds, so only this finds a column that old ones lack.
TEST(Upgrade, GivesOldWorldsEveryColumn) {
  // This is how worlds begin that were created before there were such steps. A new column needs a new step.
  constexpr char kOldTables[] = R"(
    CREATE TABLE accounts(provider, account, number, secret);
    CREATE TABLE players(id, provider, account, secret, session, created, record);
    CREATE TABLE blocks(player, block, state, fixture, visited, harvested);
    CREATE TABLE regions(player, region, painted);
    CREATE TABLE ways(player, is_open, hour, points);
    CREATE TABLE days(player, day, metres, told, free_paints);
    CREATE TABLE things(player, kind, id, record, PRIMARY KEY(player, kind, id));
    CREATE TABLE answers(player, request, answer, time))";
  const auto columns = [](const std::filesystem::path& file) {
    StateFile world(file);
    auto row = world.store()->Query(
        "SELECT json_group_array(t.name || '.' || c.name) FROM "
        "(SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name) t, pragma_table_info(t.name) c");
    row.Next();
    return row.Text(0);
  };
  const engine::TempFolder folder;
  framework::SqliteFile(folder / "old.db").CreateTables(kOldTables);
  EXPECT_EQ(columns(folder / "old.db"), columns(folder / "new.db"));
}

// Opens a database of an earlier version twice, restores it from its backup, and opens it twice again.
// Players of the third rank rise to the fourth, where its feature is now.
TEST(Upgrade, LeavesPlayersTheirRankAndTheirWayToTheNext) {
  const struct {
    int64_t before;
    int rank;
    double way;  // share of the way to the next rank
  } cases[] = {{0, 1, 0},        {400, 2, 0},        {1000, 4, 0},       {1349, 4, 0},      {1350, 4, 0},
               {3600, 6, 0},     {8450, 8, .5},      {12'699, 9, 1},     {12'700, 10, 0},   {84'100, 20, 0},
               {90'600, 20, .5}, {2'303'099, 49, 1}, {2'303'100, 50, 0}, {9'000'000, 50, 1}};
  const engine::TempFolder folder;
  const auto file = folder / "world.db", backup = folder / "backup.db";
  {
    Store store(backup);
    for (const auto& c : cases)
      store.Run("INSERT INTO players(id, record) VALUES(?1, json_object('name', 'Ren', 'experience', ?1))",
                c.before);
  }
  const Tables tables(MASTERDATA_FOLDER);
  for (int restored = 0; restored < 2; ++restored) {
    std::filesystem::copy_file(backup, file, std::filesystem::copy_options::overwrite_existing);
    for (int start = 0; start < 2; ++start) {
      StateFile world(file);
      for (const auto& c : cases) {
        SCOPED_TRACE(c.before);
        const int64_t now = ExperienceOf(*world.store(), std::to_string(c.before));
        const auto& rank = tables.RankAt(now);
        EXPECT_EQ(rank.rank, c.rank);
        const auto way =
            double(now - rank.rankExp) / double(tables.ranks[size_t(c.rank)].rankExp - rank.rankExp);
        EXPECT_NEAR(way, c.way, .01);
      }
    }
  }
}

TEST(Upgrade, GoesOnAfterTheStepsThatAWorldHasTaken) {
  Store store("");
  store.Run("INSERT INTO players(id, record) VALUES('ren', json_object('experience', 9000))");
  store.Run("INSERT INTO things VALUES('', 'ladder', '', 'true')");
  for (int start = 0; start < 2; ++start) {
    Upgrade(store);
    EXPECT_EQ(ExperienceOf(store, "ren"), 1100);
  }
}

// Players of the third rank get what others do who walk on to the fourth, and one more letter.
TEST(Upgrade, BringsAllThatTheNewRankDoes) {
  const auto rise = [](bool byUpgrade) {
    WalkingPlayer aoi;
    aoi.call.player().experience = 1000;
    aoi.call.SavePlayer();
    aoi.store.Run("INSERT INTO things VALUES('', 'ladder', '', '8')");
    if (byUpgrade) Upgrade(aoi.store);
    aoi.call.loaded.reset();
    Player& player = aoi.call.player();
    AddExperience(aoi.call, 1100 - player.experience);
    return std::array{PointsOf(aoi.call), player.free_stones, player.counters[Counter::WalkStoneTotal],
                      int64_t(Messages(aoi.call).size())};
  };
  auto walked = rise(false);
  ++walked.back();
  EXPECT_EQ(rise(true), walked);
}

// The server can't read such a player, but the others of the world play on.
TEST(Upgrade, GoesOnAfterAPlayerWithAWrongRecord) {
  for (const char* wrong : {R"("name":5)", R"("counters":"none")", R"("efficacies":[null])"}) {
    SCOPED_TRACE(wrong);
    Store store("");
    for (const auto& [id, member] : {std::pair{"aoi", wrong}, {"ren", R"("name":"Ren")"}})
      store.Run("INSERT INTO players(id, record) VALUES(?, ?)", id,
                fmt::format(R"({{"experience":700,{}}})", member));
    store.Run("INSERT INTO things VALUES('', 'ladder', '', '8')");
    ASSERT_NO_THROW(Upgrade(store));
    EXPECT_EQ(ExperienceOf(store, "ren"), 1100);
  }
}

TEST(Upgrade, WhatCouldBeBoughtOnceStaysBought) {
  Store store("");
  store.Run("INSERT INTO things VALUES('ren', 'stone-purchases', '1', '{\"count\":1,\"period\":0}')");
  Upgrade(store);
  auto row = store.Query("SELECT record FROM things WHERE player = 'ren' AND id = '1 0'");
  ASSERT_TRUE(row.Next());
  EXPECT_EQ(row.Text(0), "1");
}

// Names were stored with characters that the transfer on another device doesn't take.
TEST(Upgrade, TransferCodesFitTheNamesThatPlayersSee) {
  const std::pair<const char*, std::string> names[] = {
      {"太郎❤\uFE0F", "太郎❤"}, {"👍🏽 Ann 👨\u200D👩\u200D👧", "Ann"}, {"\uFE0F", "Walker"}};
  for (const auto& [before, name] : names) {
    Store store("");
    store.Run("INSERT INTO players(id, record) VALUES('ren', json_object('name', ?, 'experience', 0))",
              before);
    store.Run("INSERT INTO things VALUES('ren', 'recovery', 'as it was', '{\"code\":\"123456\"}')");
    for (int start = 0; start < 2; ++start) Upgrade(store);
    auto row = store.Query("SELECT record ->> '$.code' FROM things WHERE player = 'ren' AND id = ?",
                           framework::Sha256(name + "123456"));
    ASSERT_TRUE(row.Next()) << name;
    EXPECT_EQ(row.Text(0), "123456");
  }
}

// The blocks were painted before the world remembered which ones lack a walk.
TEST(Upgrade, WhatWasPaintedFromAfarStillBringsItsRest) {
  Store store("");
  store.Run(
      "INSERT INTO blocks(player, block, state, visited) "
      "VALUES('ren', 'bought', 2, 0), ('ren', 'walked', 2, 1000), ('ren', 'reset', 0, 0)");
  Upgrade(store);
  auto row = store.Query("SELECT group_concat(block) FROM unwalked WHERE player = 'ren'");
  ASSERT_TRUE(row.Next());
  EXPECT_EQ(row.Text(0), "bought");
}

TEST(Upgrade, CheckinsStay) {
  const town::SpotFacts spot = town::Town().SpotsNear({35.6812, 139.7671}, 1).at(0);
  Store store("");
  for (const char* player : {"ren", "aoi"})
    store.Run(
        "INSERT INTO things VALUES(?1, 'checkin', ?2, "
        "json_object('spot', ?2, 'count', 5, 'first', 1000, 'last', 9000, 'lately', 2))",
        player, spot.id);
  for (int start = 0; start < 2; ++start) Upgrade(store);
  for (const char* player : {"ren", "aoi"}) {
    auto row =
        store.Query("SELECT fixture, count, first, last, lately FROM checkins WHERE player = ? AND spot = ?",
                    player, spot.id);
    ASSERT_TRUE(row.Next());
    const std::array values{row.Number(0), row.Number(1), row.Number(2), row.Number(3), row.Number(4)};
    EXPECT_THAT(values, testing::ElementsAre(spot.fixture, 5, 1000, 9000, 2));
  }
}

}  // namespace
}  // namespace server
