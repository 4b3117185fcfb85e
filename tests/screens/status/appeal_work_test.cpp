#include "screens/status/appeal_work.h"

#include <gmock/gmock.h>

#include "engine/scene/engine.h"
#include "masterdata/forms/message.h"
#include "masterdata/forms/text.h"
#include "tests/masterdata/store/add_database.h"
#include "tests/masterdata/store/fake_source.h"

namespace screens {
namespace {

using testing::ElementsAre;
using Ids = std::vector<std::int32_t>;

// Five badges, which the game shows in the order 3, 1, 2, 4, 5.
struct Appeals : testing::Test {
  Appeals() {
    tables.LoadMasterData();
    source.Answer("Appeal.pbf", masterdata::WriteMessage(masterdata::ReadText<masterdata::Appeal>(
                                    "id\ticonId\torder\n1\t7\t20\n2\t\t30\n3\t1\t10\n4\t1\t40\n5\t1\t50\n")));
  }
  engine::Engine engine;
  FakeSource source;
  masterdata::Database& tables = AddDatabase({source, source, nullptr});
};

TEST_F(Appeals, AreNumberedAsTheyAreChosen) {
  struct Case {
    const char* what;
    Ids own, shown;
    int most;
    Ids taps;
    Ids chosen;
    bool lastTakes;
  };
  const Case cases[] = {
      {"one after the other", {1, 2, 3}, {}, 5, {2, 1, 3}, {2, 1, 3}, true},
      {"those behind one that goes move up", {1, 2, 3}, {1, 2, 3}, 5, {1}, {2, 3}, true},
      {"one that comes back is the last", {1, 2, 3}, {1, 2, 3}, 5, {1, 1}, {2, 3, 1}, true},
      {"no room for one more", {1, 2, 3}, {3, 1}, 2, {2}, {3, 1}, false},
      {"room again", {1, 2, 3}, {3, 1}, 2, {3, 2}, {1, 2}, true},
      {"no room at all", {1}, {}, 0, {1}, {}, false},
      {"shown, but no longer the player's", {1, 2}, {4, 2, 9, 1}, 5, {}, {2, 1}, true},
      {"shown twice", {1, 2}, {2, 2, 1}, 5, {}, {2, 1}, true},
      {"unknown to this version", {9, 1}, {9, 1}, 5, {}, {1}, true},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    AppealWork work(tables, c.own, c.shown, c.most);
    bool taken = true;
    for (const int id : c.taps) {
      const auto& all = work.contents();
      const auto content = std::ranges::find_if(all, [&](const auto& each) { return each.appeal->id == id; });
      taken = work.SwitchSelect(static_cast<int>(content - all.begin()));
    }
    EXPECT_EQ(taken, c.lastTakes);
    EXPECT_EQ(work.GetSelectedIds(), c.chosen);
    EXPECT_EQ(work.GetSelectedCount(), static_cast<int>(c.chosen.size()));
  }
}

TEST_F(Appeals, StandInTheOrderOfTheGameToBeChosenAndOfThePlayerToBeShown) {
  const auto idsOf = [](const auto& all, auto id) {
    Ids ids;
    for (const auto& each : all) ids.push_back(id(each));
    return ids;
  };
  EXPECT_THAT(idsOf(AppealWork(tables, {5, 1, 2, 3}, {}, 5).contents(),
                    [](auto& content) { return content.appeal->id; }),
              ElementsAre(3, 1, 2, 5));
  const auto shown = FindAppeals(tables, {5, 9, 1, 2});
  EXPECT_THAT(idsOf(shown, [](auto& appeal) { return appeal->id; }), ElementsAre(5, 1, 2));
  EXPECT_EQ(PictureOf(*shown[1]), "Appeal_7");
  EXPECT_EQ(PictureOf(*shown[2]), "");
}

}  // namespace
}  // namespace screens
