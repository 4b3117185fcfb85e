#include "state/game/session/bag.h"

#include <gmock/gmock.h>

#include "masterdata/forms/message.h"
#include "masterdata/forms/text.h"
#include "state/game/game_work.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/network/request/offline.h"
#include "tests/state/game/add_game.h"

namespace {

using state::Bag;
using std::chrono::sys_seconds;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr sys_seconds kNoon{std::chrono::seconds(1'700'000'000)};
const std::string kReport = "http://game/api/my/report";

// A player without a connection to the server.
struct Carrier : OfflineClient {
  // Returns a line such as "5x3 new" for each item.
  static std::vector<std::string> Lines(const Bag::Items& items) {
    std::vector<std::string> lines;
    for (const Bag::Item& item : items)
      lines.push_back(fmt::format("{}x{}{}", item.id, item.bagCount, item.isNew ? " new" : ""));
    return lines;
  }
  std::vector<std::string> Held() const { return Lines(bag.items()); }
  // Sends events, as they come with any reply.
  static void Tell(std::vector<Bag::Event> events) {
    network::records::Responses::ApiResponse reply;
    reply.ev = std::move(events);
    network::ApiRequest::onReply.Raise(reply);
  }
  static Bag::Event Change(int item, int count) {
    return {"UpdateBag",
            fmt::format(R"({{"itemId":{},"count":{},"lastGain":"2027-01-01T00:00:00Z"}})", item, count)};
  }

  FakeSource tables;
  Bag& bag = AddGame(save, {tables, tables, nullptr}).work.bag();
};

TEST(Bag, FollowsTheChanges) {
  Carrier player;
  Bag& bag = player.bag;
  bag.Fill({}, {7});
  bag.SetCount(9, 1);
  bag.SetCount(5, 3);
  bag.SetCount(7, 2, kNoon);
  EXPECT_THAT(player.Held(), ElementsAre("5x3 new", "7x2", "9x1 new")) << "the player has seen 7 before";
  bag.SetCount(7, 4);
  EXPECT_EQ(bag.Find(7)->lastGain, kNoon) << "a use is no gain";
  bag.SetCount(5, 0);
  bag.DropNew({9, 100}, nullptr);
  player.Frames();
  player.plugin.Answer("http://game/api/my/inventory/dropNew", 200, "{}");
  player.Frames();
  EXPECT_THAT(player.Held(), ElementsAre("7x4", "9x1"));
  bag.SetCount(9, 0);
  bag.SetCount(9, 1);
  EXPECT_THAT(player.Held(), ElementsAre("7x4", "9x1")) << "9 isn't new any more";
}

// Game events only count for players who have the feature "sync_inventory".
TEST(Bag, GameEvents) {
  Carrier player;
  const auto change = Carrier::Change;
  player.bag.Follow({"Sync_Inventory", "sync_inventory "});
  player.Tell({change(1, 1)});
  EXPECT_THAT(player.Held(), IsEmpty());
  player.bag.Follow({"other", "sync_inventory"});
  player.Tell({change(1, 3), change(2, 1), {"Else", ""}, change(2, 0)});
  EXPECT_THAT(player.Held(), ElementsAre("1x3 new"));
  const ExpectError expected("event listener");
  player.Tell({change(4, 4), {"UpdateBag", "{"}, change(5, 5)});
  EXPECT_THAT(player.Held(), ElementsAre("1x3 new", "4x4 new"));
}

TEST(Bag, FiltersByWhatTheItemsAre) {
  Carrier player;
  using namespace masterdata;
  player.tables.Answer("ItemData.pbf", WriteMessage(ReadText<ItemData>("id\ttype\tsellable\tbattleEnable\n"
                                                                       "1\t90000010\t1\n"
                                                                       "2\t90000030\t1\t1\n"
                                                                       "3\t90000014\n")));
  player.tables.Answer("Skin.pbf", WriteMessage(ReadText<Skin>("id\titemId\n10\t4\n")));
  player.bag.Fill({{1, 1, false, {}}, {2, 1, false, {}}, {3, 1, false, {}}, {4, 1, false, {}}});

  using Filter = Bag::Filter;
  const std::pair<Filter, std::vector<std::string>> cases[] = {
      {Filter::Tool, {"1x1", "3x1"}}, {Filter::Equipment, {"2x1"}},   {Filter::InventoryExpand, {"3x1"}},
      {Filter::Weapon, {"2x1"}},      {Filter::Shield, {}},           {Filter::Sellable, {"1x1", "2x1"}},
      {Filter::Skin, {"4x1"}},        {Filter::BattleEnable, {"2x1"}}};
  for (const auto& [filter, items] : cases)
    EXPECT_EQ(Carrier::Lines(player.bag.Pick(filter)), items) << static_cast<int>(filter);
}

TEST(Bag, ADifferenceFromTheServerIsReportedAndMended) {
  Carrier player;
  player.bag.Follow({"sync_inventory"});
  player.Tell({{"Oldest", ""}});
  for (int i = 0; i < 100; ++i) player.Tell({{"Event " + std::to_string(i), ""}});
  const auto second = std::chrono::seconds(1);
  const Bag::Items server = {{2, 1, false, kNoon}, {1, 4, false, kNoon}};
  struct Case {
    Bag::Items held;
    const char* report;
  };
  const Case cases[] = {
      {{{1, 4, false, kNoon + second}, {2, 1, false, kNoon - 9 * second}}, nullptr},
      {{{1, 4, false, kNoon}}, "wrong list count 2 != 1"},
      {{{1, 4, false, kNoon}, {3, 1, false, kNoon}}, "wrong id"},
      {{{1, 5, false, kNoon}, {2, 1, false, kNoon}}, "wrong bagCount"},
      {{{1, 4, false, kNoon + 2 * second}, {2, 1, false, kNoon}}, "wrong LastGain"},
  };
  for (const Case& c : cases) {
    player.bag.Fill(c.held);
    player.bag.Verify(server);
    player.Frames();
    EXPECT_THAT(player.Held(), ElementsAre("1x4", "2x1"));
    if (c.report == nullptr) {
      EXPECT_THAT(player.plugin.TakeSent(), IsEmpty());
      continue;
    }
    ASSERT_THAT(player.plugin.TakeSent(), ElementsAre(kReport));
    EXPECT_THAT(*player.plugin.Waiting(kReport).body,
                testing::AllOf(HasSubstr(R"("type":"bug")"), HasSubstr(c.report), HasSubstr("Event 0"),
                               Not(HasSubstr("Oldest"))));
    player.plugin.Answer(kReport, 500);
    player.Frames();
    EXPECT_THAT(player.dialogs, IsEmpty()) << "the player notices nothing";
  }
}

}  // namespace
