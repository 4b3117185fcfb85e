#include "engine/canvas/text.h"
#include "state/game/session/block_paint.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/home_state.h"
#include "state/game/session/walking_points.h"
#include "tests/field/city/square_town.h"
#include "tests/field/interface.h"

namespace field {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

class Visits : public SquareTown {
 protected:
  Visits() {
    ApplyTile();
    Frames();
  }
  // Keeps the player at a place for some frames.
  void Stand(const glm::vec3& at, float radius = 10, int frames = 8) {
    while (frames-- > 0) {
      city.visits().CheckInArea(at, radius);
      Frames(1);
    }
  }
  static inline const glm::vec3 kFar{5000, 0, 0};
};

TEST_F(Visits, PaintWhatTheCircleTouchesOnce) {
  Stand({-440, 0, 375}, 20);  // on the border of two squares
  ASSERT_THAT(requests, SizeIs(1));
  EXPECT_EQ(requests[0].path, "/my/states/visit");
  EXPECT_THAT(requests[0].ids, UnorderedElementsAre(Id(0, 0), Id(1, 0)));
  EXPECT_TRUE(Block(Id(0, 0)).painted());
  EXPECT_TRUE(city.selection().IsInCircle(Id(1, 0)));
  EXPECT_EQ(city.replies().localPaintCount, 0) << "counts taps";

  Stand(kFar);
  EXPECT_FALSE(city.selection().IsInCircle(Id(1, 0)));
  Stand({-440, 0, 375}, 20);
  EXPECT_THAT(requests, SizeIs(1));
  now += 86400;
  Frames();
  Stand({-440, 0, 375}, 20);
  EXPECT_THAT(requests, SizeIs(2)) << "a new day, a new visit";
}

TEST_F(Visits, EndWithTheGame) {
  const int before = reads;
  client.connections.Close();
  Stand(Middle(2, 2));
  city.taps().Tap({Id(3, 3)}, Middle(3, 3), {});
  city.visits().UseRangePaint({}, nullptr, nullptr);
  city.states().Refresh();
  Frames();
  EXPECT_THAT(requests, IsEmpty());
  EXPECT_EQ(reads, before);
  client.connections.Open();
  Stand(Middle(2, 2));
  EXPECT_THAT(requests, SizeIs(1));
}

TEST_F(Visits, OnARideLeaveBlocksToATapOrToTheNextWalk) {
  int told = 0;
  city.states().onVisited.Add([&] { ++told; });
  isRide = true;
  for (int row = 2; row < 5; ++row) Stand(Middle(row, 2), 10, 30);
  ASSERT_THAT(requests, SizeIs(3));
  EXPECT_EQ(told, 3);
  EXPECT_TRUE(Block(Id(2, 2)).visited());
  EXPECT_FALSE(Block(Id(2, 2)).painted());

  city.taps().Tap(city.taps().GetBlockIdListOfTap(Middle(2, 2), 10), Middle(2, 2), {});
  Frames();
  EXPECT_TRUE(Block(Id(2, 2)).painted());
  isRide = false;
  Stand(Middle(3, 2));
  EXPECT_TRUE(Block(Id(3, 2)).painted());
  EXPECT_FALSE(Block(Id(4, 2)).painted());
  now += 86400;
  Frames();
  EXPECT_FALSE(Block(Id(4, 2)).visited());
  EXPECT_THAT(city.taps().GetBlockIdListOfTap(Middle(4, 2), 10), IsEmpty());
  EXPECT_TRUE(Block(Id(4, 2)).remoteTapEnabled()) << "it still has a painted neighbour";
}

// After a train ride, the player stands on blocks that the ride has visited but not painted.
TEST_F(Visits, PaintWhatIsUnderOnesFeetWithTheFirstStepsAfterARide) {
  glm::vec3 at = Middle(2, 2) - glm::vec3(20, 0, 0);
  isRide = true;
  Stand(at);
  ASSERT_THAT(requests, SizeIs(1));
  isRide = false;
  const struct {
    const char* how;
    float pace, gain, tremble, seconds;  // in m/s, m/s², m and s
    bool isWalk;
  } cases[] = {{"standing", 0, 0, 0, 60, false},
               {"where positions tremble", 0, 0, 4, 60, false},
               {"on a train that leaves", 0, .8f, 0, 8, false},
               {"walking", 1.4f, 0, 0, 16, true}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.how);
    float pace = c.pace;
    for (int frame = 0; frame < 30 * c.seconds; ++frame, pace += c.gain / 30) {
      at.x += pace / 30;
      Stand(at + glm::vec3(frame / 30 % 2 * c.tremble, 0, 0), 10, 1);
    }
    EXPECT_THAT(requests, SizeIs(c.isWalk ? 2 : 1));
    EXPECT_EQ(Block(Id(2, 2)).painted(), c.isWalk);
  }
}

TEST_F(Visits, AutoPaintBeginsWhereThePlayerStands) {
  constexpr int kAutoPaint = 3;
  isRide = true;
  Stand(Middle(2, 2));
  isRide = false;
  Stand(Middle(2, 2));
  EXPECT_FALSE(Block(Id(2, 2)).painted());
  game.work.efficacies().Reflect({{{kAutoPaint, kNow, 60}}});
  Stand(Middle(2, 2), 10, 30);
  EXPECT_TRUE(Block(Id(2, 2)).painted());
  EXPECT_THAT(requests, SizeIs(2));
}

TEST_F(Visits, SkipHarvestFieldsBeforeTheirRank) {
  states[Id(2, 2)] = {{Id(2, 2), StateNumber::Painted, 9, {}, {}}, {}, 0};
  city.states().Refresh({Id(2, 2)});
  Frames();
  SetRank(kBeginner);
  Stand(Middle(2, 2));
  EXPECT_TRUE(city.selection().IsInCircle(Id(2, 2)));
  EXPECT_THAT(requests, IsEmpty());
  SetRank(kHarvests);
  Stand(Middle(2, 2));
  EXPECT_THAT(requests, SizeIs(1));
}

TEST_F(Visits, AutoPaintComesToASquareOnce) {
  constexpr int kAutoPaint = 3;
  game.work.efficacies().Reflect({{{kAutoPaint, kNow, 60}}});
  states[Id(2, 2)] = {{Id(2, 2), StateNumber::Painted, 5, kNow, {}}, {}, 0};
  city.states().Refresh({Id(2, 2)});
  Frames();
  for (const bool remote : {false, true}) {
    SCOPED_TRACE(remote ? "painting from afar" : "walking");
    city.selection().SetRemoteMode(remote);
    Stand(kFar);
    requests.clear();
    Stand(Middle(2, 2), 10, 30);
    EXPECT_THAT(requests, SizeIs(1));
  }
}

// The server may refuse a visited block, or leave it out of its reply. The block must neither stay locked nor
// be requested all the time.
TEST_F(Visits, ComeAgainWhenThePlayerDoes) {
  for (const bool refused : {true, false}) {
    SCOPED_TRACE(refused ? "refused" : "left out");
    const std::string id = Id(4, refused ? 4 : 6);
    const glm::vec3 at = Middle(4, refused ? 4 : 6);
    requests.clear();
    errorCode = refused ? 1004 : 0;
    forgotten = {id};
    Stand(at, 10, 60);
    EXPECT_THAT(requests, SizeIs(1));
    EXPECT_FALSE(Block(id).connecting());
    EXPECT_FALSE(Block(id).visited());

    errorCode = 0;
    forgotten.clear();
    Stand(kFar);
    Stand(at);
    EXPECT_THAT(requests, SizeIs(2));
    EXPECT_TRUE(Block(id).painted());
  }
}

TEST_F(Visits, RangePaintWaitsForTheBlocksAround) {
  EXPECT_FALSE(city.visits().IsReadyForRangePaint(kFar, 50)) << "nothing is loaded there";
  EXPECT_TRUE(city.visits().IsReadyForRangePaint(Middle(2, 2), 10));
  Block(Id(2, 3)).SetConnecting(true);
  EXPECT_FALSE(city.visits().IsReadyForRangePaint(Middle(2, 2), 10));
}

// ---- Taps

TEST_F(Visits, LightFliesToThePlayerForWhatIsEarned) {
  auto& balls = *(map.energyBalls = client.managers.Add<EnergyBallManager>(map));
  const auto fly = [&](const std::string& id) {
    balls.SetTargetPosition({});
    balls.SetTargetPosition(kFar);
    city.taps().Tap({id}, Middle(2, 2), {});
    Frames();
    return balls.aliveCount() > 0;
  };
  EXPECT_TRUE(fly(Id(2, 2))) << "painted";
  EXPECT_FALSE(fly(Id(2, 2))) << "only tapped";
  harvest = 3;
  EXPECT_TRUE(fly(Id(2, 2)));
}

TEST_F(Visits, ATapSendsWhatCanBeTapped) {
  states[Id(2, 2)] = {{Id(2, 2), StateNumber::Painted, 5, kNow, {}}, {}, 0};  // a public square takes taps
  states[Id(2, 3)] = {{Id(2, 3), StateNumber::Painted, 1, kNow, {}}, {}, 0};  // a lawn takes no taps
  states[Id(3, 2)] = {{Id(3, 2), StateNumber::Visited, {}, kNow, {}}, {}, 0};
  states[Id(3, 3)] = {{Id(3, 3), StateNumber::Visited, {}, kNow, {}}, {}, 0};
  city.states().Refresh();
  Frames();
  Block(Id(3, 3)).SetConnecting(true);
  const glm::vec3 corner(-120, 0, 133);  // shared by four blocks
  const Ids ids = city.taps().GetBlockIdListOfTap(corner, 30);
  EXPECT_THAT(ids, UnorderedElementsAre(Id(2, 2), Id(3, 2)));
  EXPECT_EQ(city.taps().GetBlockIdOfTap(corner, .1f), Id(2, 3)) << "whatever its state";
  EXPECT_EQ(city.taps().GetBlockIdOfTap(kFar, 1), "");

  city.taps().Tap(ids, corner, Id(3, 2));
  EXPECT_TRUE(Block(Id(2, 2)).connecting());
  EXPECT_THAT(city.taps().GetBlockIdListOfTap(corner, 30), IsEmpty());
  Frames();
  ASSERT_THAT(requests, SizeIs(1));
  EXPECT_EQ(requests[0].path, "/my/states/tap");
  const engine::GeoPoint location = tiles::Convert::WorldPositionToLocation(centre.centerLocation(), corner);
  EXPECT_EQ(std::stod(requests[0].lat), location.latitude);
  EXPECT_EQ(std::stod(requests[0].lng), location.longitude);
  EXPECT_FALSE(Block(Id(2, 2)).connecting());
  EXPECT_EQ(city.replies().localPaintCount, 2);

  errorCode = 1022;
  city.taps().Tap({Id(3, 2)}, corner, {});
  states[Id(3, 2)].stateNumber = StateNumber::None;
  Frames();
  EXPECT_FALSE(Block(Id(3, 2)).connecting());
  EXPECT_FALSE(Block(Id(3, 2)).painted()) << "the server's word counts";
}

// ---- Remote paint

TEST_F(Visits, OnlyNeighboursOfPaintedBlocksArePaintedFromAfar) {
  states[Id(2, 2)] = {{Id(2, 2), StateNumber::Painted, 1, {}, {}}, {}, 0};
  states[Id(2, 3)] = {{Id(2, 3), {}, {}, {}, {}}, {}, 250};
  // This block lies outside the loaded tile. A neighbour within the tile requests its state.
  const std::string beyond = Id(5, 8);
  states[beyond] = {{beyond, StateNumber::Painted, 1, {}, {}}, {}, 0};
  city.DestroyGeoTile(kTile);
  ApplyTile();
  Frames(20);
  city.selection().SetRemoteMode(true);
  Frames();
  std::set<std::string> targets;
  city.ForEachBlock([&](const CityBlock& block) {
    if (city.taps().IsRemoteTapTarget(block.uniqId())) targets.insert(block.uniqId());
  });
  EXPECT_THAT(targets, UnorderedElementsAre(Id(1, 2), Id(3, 2), Id(2, 1), Id(2, 3), Id(5, 7)));
  game.work.walkingPoints().SetMax(100);
  game.work.walkingPoints().Reflect(network::records::Qmp{40, kNow});
  EXPECT_EQ(city.taps().GetRemoteRequiredChargeCount(Id(2, 3)), 3);

  city.taps().RemoteState(Id(6, 6), Middle(6, 6));
  Frames();
  EXPECT_THAT(requests, IsEmpty());

  Interface interface(client.engine, game);
  errorCode = 1007;
  city.taps().RemoteState(Id(2, 3), Middle(2, 3));
  Frames();
  EXPECT_EQ(game.work.home().remoteShortagePointInformation.uniqId, Id(2, 3)) << "for the home screen";
  EXPECT_THAT(interface.Words(), HasSubstr("WPが足りません"));
  EXPECT_FALSE(Block(Id(2, 3)).painted());

  // The server refuses the paint, perhaps because another device was faster.
  errorCode = 1022;
  for (const bool isPainted : {false, true}) {
    const std::string id = isPainted ? Id(2, 1) : Id(2, 3);
    if (isPainted) states[id] = {{id, StateNumber::Painted, 1, {}, {}}, {}, 0};
    city.taps().RemoteState(id, Middle(2, 1));
    Frames();
    EXPECT_EQ(Block(id).painted(), isPainted);
    EXPECT_EQ(interface.Words().find("もう塗ってあります") != std::string::npos, isPainted);
  }

  errorCode = 0;
  const glm::vec3 tapped = Middle(2, 3) + glm::vec3(3, 0, 0);
  city.taps().RemoteState(Id(2, 3), tapped);
  Frames();
  EXPECT_TRUE(Block(Id(2, 3)).painted());
  EXPECT_EQ(Block(Id(2, 3)).popupPosition, tapped) << "where the player looks";
  EXPECT_EQ(city.replies().remotePaintCount, 1);
  EXPECT_TRUE(city.taps().IsRemoteTapTarget(Id(2, 4))) << "the next one along";
  EXPECT_FALSE(city.taps().IsRemoteTapTarget(Id(2, 3)));
}

// A busy server answers several requests at once. One of them was sent before the player paid for the block.
class BusyServer : public Visits {
 protected:
  void Serve(const std::string& url) override { waiting.push_back(url); }
  void AnswerAll() {
    for (const std::string& url : std::exchange(waiting, {})) Visits::Serve(url);
  }
  std::vector<std::string> waiting;
};

TEST_F(BusyServer, ABlockStaysPaintedWhateverWasAskedBefore) {
  const std::string bought = Id(2, 3);
  states[Id(2, 2)] = {{Id(2, 2), StateNumber::Painted, 1, {}, {}}, {}, 0};
  city.states().Refresh();
  for (int frame = 0; frame < 20; ++frame) {
    AnswerAll();
    Frames(1);
  }
  city.selection().SetRemoteMode(true);
  Frames();
  ASSERT_TRUE(city.taps().IsRemoteTapTarget(bought));

  for (const std::string& id : {Id(0, 0), Id(0, 1), Id(0, 2), bought}) {
    city.states().Refresh({id});
    Frames(1);
  }
  city.taps().RemoteState(bought, Middle(2, 3));
  Frames(1);
  for (int frame = 0; frame < 20; ++frame) {
    AnswerAll();
    Frames(1);
  }
  EXPECT_EQ(states[bought].stateNumber, StateNumber::Painted);
  EXPECT_TRUE(Block(bought).painted());
}

// The last unpainted blocks of a section can be painted from anywhere while they are marked.
TEST_F(Visits, LeftOversAreMarked) {
  std::set<std::string> marks;
  city.selection().onMarked.Add([&](const CityBlock& block, bool marked) {
    if (marked) {
      EXPECT_TRUE(marks.insert(block.uniqId()).second);
    } else {
      EXPECT_EQ(marks.erase(block.uniqId()), 1u);
    }
  });
  Interface interface(client.engine, game);
  const std::string section = Block(Id(0, 0)).sectionBlockId();
  game.work.home().showsMarks = true;
  game.work.blockPaints().Set(state::BlockPaints::kSection, section, 79);
  Frames();
  EXPECT_THAT(marks, IsEmpty());
  Changings changings;
  changings.blocks.resize(1);
  changings.blocks[0].blockId = Id(0, 0);
  changings.blocks[0].stateNumber = StateNumber::Painted;
  changings.blocks[0].blockPercents = {{section, 2, "Japan|Corner|Corner", 78, 80},
                                       {"c", 3, "Japan|Corner", 7, 8},
                                       {"t", 2, "Corner", 2, 3},
                                       {"w", 3, "Ward|", 3, 4}};
  city.replies().ApplyBoughtPaints(framework::Json<Changings>::Serialize(changings));
  states[Id(0, 0)] = {{Id(0, 0), StateNumber::Painted, 1, {}, {}}, {}, 0};
  Frames();
  EXPECT_THAT(interface.Words(), HasSubstr("Cornerの80%を塗りました"));
  EXPECT_THAT(interface.Words(), HasSubstr("Corner全体の8%を塗りました")) << "another area of the name";
  EXPECT_THAT(interface.Words(), HasSubstr("Wardの4%を塗りました"));
  EXPECT_THAT(interface.Words(), Not(HasSubstr("3%"))) << "not worth a line";
  EXPECT_THAT(marks, SizeIs(62)) << "one of the 64 lies in the next section";
  EXPECT_FALSE(marks.contains(Id(0, 0)));
  city.DestroyGeoTile(kTile);
  EXPECT_THAT(marks, IsEmpty());
}

}  // namespace

}  // namespace field
