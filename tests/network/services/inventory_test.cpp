#include <gmock/gmock.h>

#include "masterdata/forms/message.h"
#include "masterdata/forms/text.h"
#include "masterdata/store/database.h"
#include "network/services/game_hooks.h"
#include "network/services/inventory.h"
#include "tests/masterdata/store/add_database.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/network/request/offline.h"

namespace {

using network::services::MyInventory;
using Item = MyInventory::Item;
using Filter = MyInventory::Filter;
using std::chrono::sys_seconds;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr sys_seconds kNoon{std::chrono::seconds(1'700'000'000)};

void Gain(int id, int count, sys_seconds when = {}) {
  MyInventory::SearchInventoryAndChange(
      id, [=](Item& item) { item.bagCount = count; }, when);
}

// "5x3 new" for each item.
std::vector<std::string> Bag(const std::vector<Item>& items = MyInventory::FilterCache(Filter::All)) {
  std::vector<std::string> texts;
  for (const Item& item : items) {
    texts.push_back(fmt::format("{}x{}{}", item.id, item.bagCount, item.isNew ? " new" : ""));
  }
  return texts;
}

TEST(Inventory, FollowsTheChanges) {
  MyInventory::InitializeCache({}, {{{7}}});
  Gain(9, 1);
  Gain(5, 3);
  Gain(7, 2, kNoon);
  EXPECT_THAT(Bag(), ElementsAre("5x3 new", "7x2", "9x1 new")) << "the player has seen 7 before";
  Gain(7, 4);
  EXPECT_EQ(MyInventory::FilterCache(Filter::All)[1].lastGain, kNoon) << "a use is no gain";
  Gain(5, 0);
  MyInventory::DropNewFromCache({9, 100});
  EXPECT_THAT(Bag(), ElementsAre("7x4", "9x1"));
  Gain(9, 0);
  Gain(9, 1);
  EXPECT_THAT(Bag(), ElementsAre("7x4", "9x1")) << "9 isn't new any more";
}

TEST(Inventory, FiltersByWhatTheItemsAre) {
  engine::Engine engine;
  FakeSource tables;
  using namespace masterdata;
  AddDatabase({tables, tables, nullptr});
  Database::instance()->LoadMasterData();
  tables.Answer("ItemData.pbf", WriteMessage(ReadText<ItemData>("id\ttype\tsellable\tbattleEnable\n"
                                                                "1\t90000010\t1\n"
                                                                "2\t90000030\t1\t1\n"
                                                                "3\t90000014\n")));
  tables.Answer("Skin.pbf", WriteMessage(ReadText<Skin>("id\titemId\n10\t4\n")));
  MyInventory::InitializeCache({{1, 1, false, {}}, {2, 1, false, {}}, {3, 1, false, {}}, {4, 1, false, {}}});

  const std::pair<Filter, std::vector<std::string>> cases[] = {{Filter::Tool, {"1x1", "3x1"}},
                                                               {Filter::Equipment, {"2x1"}},
                                                               {Filter::InventoryExpand, {"3x1"}},
                                                               {Filter::Weapon, {"2x1"}},
                                                               {Filter::Shield, {}},
                                                               {Filter::Sellable, {"1x1", "2x1"}},
                                                               {Filter::Skin, {"4x1"}},
                                                               {Filter::BattleEnable, {"2x1"}},
                                                               {Filter::Sync, {}}};
  for (const auto& [filter, items] : cases) {
    EXPECT_EQ(Bag(MyInventory::FilterCache(filter)), items) << static_cast<int>(filter);
  }
}

TEST(Inventory, Pages) {
  MyInventory::InitializeCache(std::vector<Item>(25, {1, 1, false, {}}));
  const auto page = [](int limit, int offset) {
    const auto [items, total] = MyInventory::GetPagingFromCache(Filter::All, limit, offset);
    return std::pair(items.size(), total);
  };
  EXPECT_EQ(page(10, 20), std::pair(std::size_t{5}, 25));
  EXPECT_EQ(page(10, 30), std::pair(std::size_t{0}, 25));
}

TEST(Inventory, ADifferenceFromTheServerIsReportedAndMended) {
  OfflineClient game;
  network::services::gameHooks.eventHistory = [] {
    return std::vector<network::records::Common::Events>{{"UpdateBag", "{}"}};
  };
  const auto second = std::chrono::seconds(1);
  const std::vector<Item> server = {{2, 1, false, kNoon}, {1, 4, false, kNoon}};
  struct Case {
    std::vector<Item> cache;
    const char* report;
  };
  const Case cases[] = {
      {{{1, 4, false, kNoon + second}, {2, 1, false, kNoon - 9 * second}}, nullptr},
      {{{1, 4, false, kNoon}}, "wrong list count 2 != 1"},
      {{{1, 4, false, kNoon}, {3, 1, false, kNoon}}, "wrong id"},
      {{{1, 5, false, kNoon}, {2, 1, false, kNoon}}, "wrong bagCount"},
      {{{1, 4, false, kNoon + 2 * second}, {2, 1, false, kNoon}}, "wrong LastGain"},
  };
  const std::string url = "http://game/api/my/report";
  for (const Case& c : cases) {
    MyInventory::InitializeCache(c.cache);
    MyInventory::VerifyAndFixCache(server);
    game.Frames();
    if (c.report == nullptr) {
      EXPECT_THAT(game.plugin.TakeSent(), IsEmpty());
      EXPECT_THAT(Bag(), ElementsAre("1x4", "2x1"));
      continue;
    }
    ASSERT_THAT(game.plugin.TakeSent(), ElementsAre(url));
    EXPECT_THAT(*game.plugin.Waiting(url).body,
                testing::AllOf(testing::HasSubstr(R"("type":"bug")"), testing::HasSubstr(c.report),
                               testing::HasSubstr("UpdateBag")));
    EXPECT_THAT(Bag(), ElementsAre("2x1", "1x4"));
    game.plugin.Answer(url, 500);
    game.Frames();
    EXPECT_THAT(game.dialogs, IsEmpty()) << "the player notices nothing";
  }
  network::services::gameHooks = {};
}

}  // namespace
