#include "save/settings.h"
#include "tests/engine/services/phone.h"
#include "tests/field/city/square_town.h"

namespace field {

namespace {

constexpr std::int32_t kDay = 86400, kRegrowth = 10800;

struct Case {
  const char* name;
  int stateNumber;                    // -1: the server knows no state
  int fixture, visitAge, harvestAge;  // ages in seconds; 0: no such event
  const char* flags;                  // initials of Visited, Painted, Harvest
  int ground;
  char outline;  // v: visit, p: painted visit, h: growing field, g: like the ground, -: none
  const char* flagsLater = nullptr;  // flags one second later, if different
};

const Case kCases[] = {
    {"without a state", -1, 0, 0, 0, "", 0, '-'},
    {"untouched", 0, 0, 0, 0, "", 0, '-'},
    {"visited at an unknown time", 1, 0, 0, 0, "", 0, '-'},
    {"visited nearly a day ago", 1, 0, kDay - 1, 0, "V", 0, 'v', ""},
    {"visited a day ago", 1, 0, kDay, 0, "", 0, '-'},
    {"painted with an unknown fixture", 2, 99, kDay, 0, "P", 0, '-'},
    {"painted without a fixture", 2, 0, kDay, 0, "P", 0, '-'},
    {"field, growing", 2, 9, 5, kRegrowth - 1, "VP", 12, 'h', "P"},
    {"field, grown", 2, 9, 5, kRegrowth, "P", 13, 'g'},
    {"field, ripe and visited", 2, 9, kDay - 1, 0, "VPH", 13, 'g', "P"},
    {"field, ripe", 2, 9, kDay, 0, "P", 13, 'g'},
    {"painted and visited", 2, 3, kDay - 1, 0, "VP", 3, 'p', "P"},
    {"painted", 2, 3, kDay, 0, "P", 3, 'g'},
    {"a square, visited", 2, 5, 60, 0, "VP", 5, 'p'},
    {"in a state of later versions", 7, 3, 60, 0, "unknown", 0, '-'},
};

std::string FlagsOf(const CityBlock& block) {
  if (!block.initialized()) return "unknown";
  return std::string(block.visited() ? "V" : "") + (block.painted() ? "P" : "") +
         (block.isHarvestable() ? "H" : "");
}

class BlockState : public SquareTown {
 protected:
  BlockState() {
    city.SetEnvironmentColor({.ground = glm::vec4(1),
                              .edge = glm::vec4(1, 0, 0, 1),
                              .paintedEdge = glm::vec4(0, 1, 0, 1),
                              .harvestedEdge = glm::vec4(0, 0, 1, 1)});
  }
  char OutlineOf(const Look& look) {
    if (!look.outline) return '-';
    if (*look.outline == glm::vec3(1, 0, 0)) return 'v';
    if (*look.outline == glm::vec3(0, 1, 0)) return 'p';
    return *look.outline == glm::vec3(0, 0, 1) ? 'h' : 'g';
  }
  // Shows a painted block with its props.
  void ShowProps() {
    states[Id(2, 2)] = {{Id(2, 2), StateNumber::Painted, 3, {}, {}}, {}, 0};
    city.SetVisible(true, true);
    AddWatcher(300);  // the camera is low enough to show props
    ApplyTile();
    Frames(20);
  }
  std::ptrdiff_t props() const {
    return std::ranges::count(drawn.items, "CityProp",
                              [](const auto& item) { return item.material->shader; });
  }
  static std::string IdOf(std::size_t c) { return Id(static_cast<int>(c) / 7, static_cast<int>(c) % 7 + 1); }
};

TEST_F(BlockState, DecidesWhatABlockIsAndHowItLooks) {
  const auto ago = [](int age) { return age ? std::optional<std::int32_t>(kNow - age) : std::nullopt; };
  for (std::size_t i = 0; i < std::size(kCases); ++i) {
    const Case& c = kCases[i];
    StateResponse& state = states[IdOf(i)];
    state.blockId = IdOf(i);
    if (c.stateNumber >= 0) state.stateNumber = static_cast<StateNumber>(c.stateNumber);
    if (c.fixture > 0) state.fixtureId = c.fixture;
    state.lastVisitTime = ago(c.visitAge);
    state.lastHarvestTime = ago(c.harvestAge);
  }
  ApplyTile();
  Frames();
  for (std::size_t i = 0; i < std::size(kCases); ++i) {
    SCOPED_TRACE(kCases[i].name);
    EXPECT_EQ(FlagsOf(Block(IdOf(i))), kCases[i].flags);
    const Look look = LookOf(IdOf(i));
    EXPECT_EQ(look.ground, kCases[i].ground);
    EXPECT_EQ(OutlineOf(look), kCases[i].outline);
  }

  // One second later, visits expire and fields ripen without a reply from the server. One block is updated
  // per frame.
  ++now;
  const int before = reads;
  Frames(5);
  for (std::size_t i = 0; i < std::size(kCases); ++i) {
    SCOPED_TRACE(kCases[i].name);
    const Case& c = kCases[i];
    const bool changes = c.flagsLater != nullptr;
    EXPECT_EQ(FlagsOf(Block(IdOf(i))), changes ? c.flagsLater : c.flags);
    const Look look = LookOf(IdOf(i));
    EXPECT_EQ(look.ground, c.outline == 'h' ? 13 : c.ground);
    EXPECT_EQ(OutlineOf(look), !changes ? c.outline : look.ground != 0 ? 'g' : '-');
  }
  EXPECT_EQ(reads, before);
}

TEST_F(BlockState, NearTheGroundUnpaintedBlocksHaveAKerb) {
  ApplyTile();
  Frames();
  EXPECT_FALSE(LookOf(Id(2, 2)).outline);
  city.SetVisible(true, true);
  Frames();
  EXPECT_TRUE(LookOf(Id(2, 2)).outline);
}

// The server may reply before the meshes are built.
TEST_F(BlockState, IsShownOnceTheMeshesAreThere) {
  states[Id(2, 2)] = {{Id(2, 2), StateNumber::Painted, 3, {}, {}}, {}, 0};
  director.SetEnabled(false);
  ApplyTile();
  city.visits().CheckInAreaNoVisit(Middle(2, 2), 10);
  Frames();
  EXPECT_TRUE(Block(Id(2, 2)).painted());
  director.SetEnabled(true);
  Frames();
  EXPECT_EQ(LookOf(Id(2, 2)).ground, 3);
  EXPECT_TRUE(LookOf(Id(2, 2)).outline);
}

TEST_F(BlockState, ATapThatPaintsShakesThePhoneWhereThePlayerWantsIt) {
  const auto phone = std::make_shared<engine::Phone>();
  client.services.device = phone;
  ApplyTile();
  Frames();
  for (const bool wanted : {false, true}) {
    client.save.settings.paintVibrateMode = wanted;
    city.taps().Tap({Id(3, 3 + wanted)}, Middle(3, 3 + wanted), {});
    Frames();
    EXPECT_EQ(phone->vibrations.size(), wanted);
  }
}

// Many of them take colour at once, long after the player has painted them.
TEST_F(BlockState, OfARecordedWalkIsShownLaterAndWithoutAShake) {
  const auto phone = std::make_shared<engine::Phone>();
  client.services.device = phone;
  client.save.settings.paintVibrateMode = true;
  ApplyTile();
  Frames();
  const CityBlockStates::State painted{.blockId = Id(2, 2), .stateNumber = StateNumber::Painted};
  city.states().HoldPaint({painted.blockId});
  city.states().SetState(painted, false, false, false);
  EXPECT_FALSE(Block(Id(2, 2)).painted());
  city.states().ShowPaint(painted.blockId, Middle(2, 2));
  EXPECT_TRUE(Block(Id(2, 2)).painted());
  EXPECT_EQ(city.states().heldPaints(), 0);
  EXPECT_TRUE(phone->vibrations.empty());
}

TEST_F(BlockState, TheOutlineOfATappedBlockShinesForAMoment) {
  constexpr glm::vec3 kGold(1, .77f, .28f);
  ApplyTile();
  city.selection().SetRemoteMode(true);  // has no outlines around painted blocks
  Frames();
  EXPECT_FALSE(LookOf(Id(3, 3)).outline);
  city.taps().Tap({Id(3, 3)}, Middle(3, 3), {});
  Frames(1);
  ASSERT_TRUE(LookOf(Id(3, 3)).outline);
  EXPECT_LT(glm::distance(*LookOf(Id(3, 3)).outline, kGold), .2f);
  now += kDay;  // the visit that the tap has caused is over
  Frames(60);
  EXPECT_FALSE(LookOf(Id(3, 3)).outline);
}

// From so far that a tap only moves the map, nothing on it may look as if it waited for one.
TEST_F(BlockState, BlocksPulseOnlyWhereATapReachesThem) {
  isRide = true;  // leaves the block in the circle unpainted
  ApplyTile();
  // Returns how many strengths the overlays have in some frames: several if they pulse, one if they stay
  // still, and none if there are no overlays.
  const auto strengths = [&] {
    std::set<float> found;
    for (int i = 0; i < 8; ++i) {
      city.visits().CheckInArea(Middle(2, 2), 10);
      Frames(1);
      for (const engine::DrawItem& item : drawn.items) {
        if (item.material->shader == "CitySelected")
          found.insert(std::get<float>(*item.own->Find(engine::ValueId("_Alpha"))));
      }
    }
    return found.size();
  };
  city.selection().SetTapsEnabled(true);
  strengths();
  EXPECT_GT(strengths(), 1u);
  city.selection().SetTapsEnabled(false);
  EXPECT_EQ(strengths(), 0u);
  states[Id(2, 3)] = {{Id(2, 3), StateNumber::Painted, 3, {}, {}}, {}, 0};
  city.states().Refresh();
  city.selection().SetRemoteMode(true);
  strengths();
  EXPECT_EQ(strengths(), 1u) << "marks what can be painted from nearer";
}

// A tile may be unloaded while a close-up hides its blocks. What was built for it must be visible again
// afterwards.
TEST_F(BlockState, IsSeenAgainAfterACloseUp) {
  ShowProps();
  ASSERT_GT(props(), 0);
  city.StoreInvisible(Middle(2, 2), 10);
  Frames();
  EXPECT_EQ(props(), 0);
  city.DestroyGeoTile(kTile);
  city.RestoreVisible();
  ApplyTile();
  Frames(20);
  EXPECT_GT(props(), 0);
}

TEST_F(BlockState, PropsStayWhileTheSameStateIsReadAgain) {
  ShowProps();
  ASSERT_GT(props(), 0);
  director.SetEnabled(false);  // what is built anew is missing until then
  const int before = reads;
  city.states().Refresh();
  Frames();
  EXPECT_GT(reads, before);
  EXPECT_GT(props(), 0);
}

TEST_F(BlockState, PropsStayWhileThePlayerVisitsTheirBlockAgain) {
  ShowProps();
  ASSERT_GT(props(), 0);
  director.SetEnabled(false);  // as above
  city.states().SetState({Id(2, 2), StateNumber::Painted, 3, {}, {}}, true, false, false);
  for (int frame = 0; frame < 30; ++frame) {
    Frames(1);
    ASSERT_GT(props(), 0) << frame;
  }
}

TEST_F(BlockState, RandomPositionsLieInTheBlock) {
  ApplyTile();
  Frames(5);
  const CityBlock& block = Block(Id(2, 2));
  for (const glm::vec3& from : {Middle(2, 2) + glm::vec3(1, 0, 2), Middle(2, 4)}) {
    for (int i = 0; i < 20; ++i) EXPECT_TRUE(block.IsInMesh(block.GetRandomPosition(from)));
  }
}

// A block may lie in two tiles. It exists until both tiles are removed, has one state, and is drawn for both.
TEST_F(BlockState, IsSharedByTiles) {
  const std::string shared = Id(3, -1);
  states[shared] = {{shared, StateNumber::Painted, 3, kNow, {}}, {}, 0};
  const glm::ivec3 west = kTile - glm::ivec3(1, 0, 0);
  ApplyTile(west);
  Frames();
  const CityBlock* block = city.GetBlock(shared);
  ApplyTile();
  Frames();
  EXPECT_EQ(city.GetBlock(shared), block);
  EXPECT_EQ(city.loadedCount(), 127u);
  EXPECT_TRUE(city.visits().Overlaps(shared, Middle(3, 0), 1));
  city.DestroyGeoTile(west);
  Frames();
  EXPECT_EQ(city.loadedCount(), 64u);
  EXPECT_TRUE(Block(shared).visited());
  EXPECT_TRUE(city.visits().Overlaps(shared, Middle(3, 0), 1));
  EXPECT_FALSE(city.visits().Overlaps(shared, Middle(3, -1), 1));

  ApplyTile();  // the camera and the player may both request this tile
  city.DestroyGeoTile(kTile);
  EXPECT_EQ(city.loadedCount(), 64u);
  city.DestroyGeoTile(kTile);
  Frames();
  EXPECT_EQ(city.loadedCount(), 0u);
  EXPECT_THAT(drawn.items, testing::IsEmpty());
}

}  // namespace

}  // namespace field
