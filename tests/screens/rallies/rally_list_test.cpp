/*
 * Checks how rallies are picked and sorted for the tabs of their list, and how the spots of a
 * rally are put in order. The inputs are built in memory, and the results are reduced to ids, so
 * an expectation shows the order at a glance.
 */
#include "screens/rallies/rally_list.h"

#include <gmock/gmock.h>

#include "framework/clock/time_manager.h"

namespace screens {
namespace {

using testing::ElementsAre;

struct RallyList : testing::Test {
  static StampRallyRef Rally(int id, int done, int required, int sortNum, int sortNumByName) {
    network::records::StampRalliesResponse record;
    record.id = id;
    record.checkinedSpotCount = done;
    record.requiredSpotCount = required;
    record.sortNum = sortNum;
    record.sortNumByName = sortNumByName;
    return std::make_shared<StampRallyWork>(record);
  }
  static std::vector<int> Ids(const std::vector<StampRallyRef>& list) {
    std::vector<int> ids;
    for (const auto& rally : list) ids.push_back(rally->id);
    return ids;
  }
  engine::Engine engine;
};

TEST_F(RallyList, HasATabForEachStateAndTwoOrders) {
  // The numbers are id, spots done, spots required, place by default and place by name. Rallies 2
  // and 3 share place 2, so their ids decide.
  const std::vector<StampRallyRef> all{Rally(4, 0, 5, 1, 3), Rally(2, 3, 5, 2, 2), Rally(3, 5, 5, 2, 1),
                                       Rally(1, 0, 0, 9, 4)};
  using enum StampRallyCategory;
  using enum StampRallySort;
  EXPECT_THAT(Ids(ListRallies(all, All, Default)), ElementsAre(4, 2, 3, 1)) << "equal numbers: by id";
  EXPECT_THAT(Ids(ListRallies(all, All, Name)), ElementsAre(3, 2, 4, 1));
  // Rally 4 isn't in progress, as none of its spots is done.
  EXPECT_THAT(Ids(ListRallies(all, InProgress, Default)), ElementsAre(2));
  // Rally 1 requires no spots, so 0 of 0 counts as complete.
  EXPECT_THAT(Ids(ListRallies(all, Complete, Default)), ElementsAre(3, 1));
  EXPECT_EQ(Next(Next(Default)), Default);
}

TEST_F(RallyList, SpotsStandAsTheServerTellsThemOrFromTheNearestOn) {
  engine::Object::Create("clock").Add<framework::TimeManager>();
  std::vector<StampRallyWork::SpotRef> spots;
  // The order b, a, c is neither by id nor by distance, so an unsorted result can't be mistaken
  // for a sorted one. From latitude 35, c is the nearest and b the farthest.
  for (const auto& [id, north] : {std::pair("b", .003), {"a", .002}, {"c", .001}}) {
    spots.push_back(std::make_shared<field::SpotWork>(id, id, nullptr, engine::GeoPoint{35 + north, 139}));
  }
  const auto sorted = [&](StampRallySpotSort sort, const field::SpotWork::Player& player) {
    const auto list = SortSpots(spots, sort, player);
    return list[0]->uniqId + list[1]->uniqId + list[2]->uniqId;
  };
  const field::SpotWork::Reach here{.centre = {35, 139}, .position = {0, 0, 0}, .radius = 30};
  EXPECT_EQ(sorted(StampRallySpotSort::Distance, here), "cab");
  EXPECT_EQ(sorted(StampRallySpotSort::Default, here), "bac");
  // Without a player there is no distance to sort by, so the given order stays.
  EXPECT_EQ(sorted(StampRallySpotSort::Distance, std::nullopt), "bac") << "nobody knows where";
}

}  // namespace
}  // namespace screens
