#include <gmock/gmock.h>

#include <random>
#include <set>

#include "engine/input/input.h"
#include "field/blocks/aurora_manager.h"
#include "field/blocks/block_resource_manager.h"
#include "field/blocks/city_block.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/camera/camera_controller.h"
#include "field/camera/field_camera.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "field/city/city_block_states.h"
#include "field/loading/map_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/player/character_object_manager.h"
#include "field/player/city_block_visitor.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/connection/connection_manager.h"
#include "masterdata/store/folder_source.h"
#include "network/services/blocks.h"
#include "save/settings.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/circle.h"
#include "state/game/session/found_boxes.h"
#include "tests/field/watcher.h"
#include "tests/network/services/player.h"
#include "tests/state/game/add_game.h"
#include "tests/support/patience.h"
#include "tiles/convert.h"
#include "ui/widgets/hooks.h"

namespace field {

namespace {

using engine::GeoPoint;
using Places = std::set<std::string>;

constexpr float kCheckDistance = 150;
constexpr GeoPoint kStart{35.6812, 139.7671};

// The whole map, with a player at a game server.
class Walk : public testing::Test {
 protected:
  Walk() {
    player.SignUp();
    player.Do([this](auto then) { game.work.GetPlayer(then); });
    AddWatcher();
    ui::hooks.playSoundAt = [this](const std::string& sound, const auto&) {
      paints += sound == "SE_OPEN_BLOCK";
    };
  }
  ~Walk() override { ui::hooks.playSoundAt = nullptr; }

  void Open() {
    field = engine::Instantiate("Field", nullptr, [this](engine::Object& object) {
      object.Add<BlockResourceManager>();
      map.levels = object.Add<ZoomLevelObserver>(map);
      map.builders = object.Add<MeshBuilderDirector>();
      map.auroras = object.Add<AuroraManager>(map);
      map.centre = object.Add<MapLocationObserver>();
      map.centre->checkDistance = kCheckDistance;
      map.city = object.Add<CityBlockManager>(map, game);
      map.tiles = object.Add<MapManager>(map, game.tables);
      map.drawnMap = object.Add<TileBlockManager>(map);
      map.characters = object.Add<CharacterObjectManager>(map, game.work);
      map.visitor = object.Add<CityBlockVisitor>(map, game.work);
      BuildFieldCamera(engine::Object::Create("cameras", &object), map, player.save.settings);
    });
    MapLocationObserver& centre = *map.centre;
    centre.AddListenerOfReset(centre, [this](const glm::vec3&) { ++shifts; });
    map.characters->Activate(game.work.playerWork()->uniqId, 1, glm::vec3(0));
    centre.OnInitializeGPSManager(kStart);
    map.rig->target().LookAt(character().object(), nullptr, nullptr);
    Settle();
  }
  // Closes the map, and returns the number of remaining objects.
  std::size_t Close() {
    engine::Destroy(*field);
    Frame();
    return player.engine.objectCount();
  }
  CharacterObjectController& character() const { return *PlayerFigure(map); }
  GeoPoint Location() const {
    return tiles::Convert::WorldPositionToLocation(map.centre->centerLocation(), character().position());
  }

  float radius() const { return game.work.circle().radius(); }  // the circle grows with the rank

  void Frame() {
    player.engine.Step(1 / 30.f);
    // The player immediately closes the windows that show what a box contained.
    auto& boxes = game.work.boxes();
    for (const auto& box : boxes.unseen()) map.city->replies().ReleaseCriterionBoxRewardConnect(box.blockId);
    if (!boxes.unseen().empty()) boxes.SetSeen(boxes.unseen().size());
    if (centreFollowsPlayer && field) {  // the centre may move even during a step
      const glm::vec3 at = character().position();
      if (std::max(std::abs(at.x), std::abs(at.z)) >= kCheckDistance)
        map.centre->ResetGameCenter({at.x, at.z});
    }
    // Game time is faster than real time here, until the server needs longer: on a busy machine, requests
    // must not reach their timeout of thirty seconds.
    constexpr int kSoon = 60;
    asking = framework::ConnectionManager::instance()->CurrentRequestCount() > 0 ? asking + 1 : 0;
    std::this_thread::sleep_for(std::chrono::microseconds(asking > kSoon ? 33'000 : asking > 0 ? 1500 : 100));
  }
  // Waits until the figure stands still among its blocks, and the server has answered everything.
  void Settle() {
    const auto isBusy = [this] {
      bool busy = !map.city->IsComplete(character().position(), radius()) ||
                  map.city->states().isUpdateBusy() || character().isMoving();
      map.city->ForEachBlock([&](const CityBlock& b) { busy |= !b.canCommunicate(); });
      return busy;
    };
    Patience patience;
    for (int quiet = 0; quiet < 20;) {
      ASSERT_FALSE(patience.isOver()) << "never came to rest";
      Frame();
      quiet = isBusy() ? 0 : quiet + 1;
    }
  }
  // Walks for some seconds. `step` is in degrees per second.
  void WalkOn(const GeoPoint& step, int seconds) {
    while (seconds-- > 0) {
      fix = fix + step;
      map.visitor->OnUpdateLocationInformation(fix, 1);
      for (int frame = 0; frame < 30; ++frame) {
        Frame();
        if (frame % 3 != 0) continue;
        const GeoPoint at = Location();
        const auto touched = [&](double radius) {
          const auto ids = town.BlocksTouched({at.latitude, at.longitude}, radius);
          return Places(ids.begin(), ids.end());
        };
        within.merge(touched(radius() - 2));
        around.merge(touched(radius() + 2));
      }
    }
  }
  Places Painted() const {
    Places ids;
    map.city->ForEachBlock([&](const CityBlock& block) {
      if (block.painted()) ids.insert(block.uniqId());
    });
    return ids;
  }

  Map map;
  Player player;
  engine::Input input{player.engine};
  RecordingRenderer drawn;
  engine::SceneDrawer drawer{drawn};
  masterdata::FolderSource files{MASTERDATA_FOLDER};
  state::Game& game = AddGame(player.save, {files, files, nullptr});
  engine::Ref<engine::Object> field;
  bool centreFollowsPlayer = true;
  int shifts = 0, paints = 0;
  int asking = 0;  // frames since a request began to wait for its answer
  town::Town town;
  GeoPoint fix = kStart;
  Places within, around;  // blocks on the way: certainly touched, perhaps touched
};

// The way crosses a few streets, while the centre of the world moves along.
TEST_F(Walk, PaintsEveryBlockPassedOnce) {
  Open();
  const int visits = player.Requests("/my/states/visit");
  WalkOn({5e-5, 3e-5}, 40);
  WalkOn({-1e-5, 6e-5}, 30);
  Settle();
  EXPECT_GE(shifts, 2);
  EXPECT_NEAR(Location().latitude, fix.latitude, 1e-5);
  EXPECT_NEAR(Location().longitude, fix.longitude, 1e-5);

  const Places painted = Painted();
  EXPECT_GT(painted.size(), 10u);
  EXPECT_THAT(painted, testing::IsSupersetOf(within));
  EXPECT_THAT(painted, testing::IsSubsetOf(around));
  EXPECT_EQ(paints, static_cast<int>(painted.size()));
  EXPECT_LE(player.Requests("/my/states/visit") - visits, static_cast<int>(painted.size()));

  EXPECT_GT(drawn.items.size(), painted.size());
  const std::size_t left = Close();
  EXPECT_THAT(drawn.items, testing::IsEmpty());

  // When the map opens again, the town is as the player left it.
  Open();
  EXPECT_THAT(Painted(),
              testing::IsSupersetOf(town.BlocksTouched({kStart.latitude, kStart.longitude}, radius() - 2)));
  EXPECT_EQ(Close(), left) << "objects add up";
}

// The player walks 1,500 m while the camera looks elsewhere.
TEST_F(Walk, PaintsWhereverTheCameraLooks) {
  Open();
  CameraController& camera = *map.rig;
  centreFollowsPlayer = false;
  camera.target().SetRootAmount({-4000, 0, 2500}, false);
  WalkOn({1e-4, 1.8e-4}, 75);
  Settle();
  // The map has dropped the first blocks by now, but the server knows them.
  Places painted;
  const std::vector<std::string> ids(within.begin(), within.end());
  for (const auto& state : player.Ask<std::vector<records::Block::StateResponse>>(
           [&](auto then) { std::make_shared<services::Block::States>()->Get(ids, false, then); })) {
    if (state.stateNumber == records::Block::StateNumber::Painted) painted.insert(state.blockId);
  }
  EXPECT_GT(glm::distance(camera.root().position(), character().position()), 3000);
  EXPECT_GT(within.size(), 30u);
  EXPECT_THAT(painted, testing::IsSupersetOf(within));
  Close();
}

// The figure takes little longer to a new position than the player did, or less if the player stood still for
// most of that time. It sets off for a distant position only after a while.
TEST_F(Walk, GoesOnAtOnceAfterARest) {
  Open();
  const struct {
    double metres;
    int sinceLastFix;
    float least, most;  // seconds
  } cases[] = {{14, 10, 10, 14},   {1.4, 60, 1, 5},     {1.4, 1, 1, 5},
               {90, 3600, 10, 40}, {110, 90, 100, 110}, {800, 0, 0, .1f}};
  for (const auto& c : cases) {
    fix.latitude += c.metres / 111000;
    map.visitor->OnUpdateLocationInformation(fix, c.sinceLastFix);
    int frames = 0;
    const auto isThere = [&] { return std::abs(Location().latitude - fix.latitude) < 1e-6; };
    for (; character().isMoving() || (!isThere() && frames < 4000); ++frames) Frame();
    EXPECT_GE(frames / 30.f, c.least) << c.metres << " m after " << c.sinceLastFix << " s";
    EXPECT_LE(frames / 30.f, c.most) << c.metres << " m after " << c.sinceLastFix << " s";
    EXPECT_NEAR(Location().latitude, fix.latitude, 1e-6);
  }
  Close();
}

// The player walks on without a signal. This is no ride, so the blocks in between are painted as on a walk.
TEST_F(Walk, RunsAfterWhoHasWalkedOnWithoutASignal) {
  Open();
  WalkOn({1e-5, 0}, 2);
  fix.latitude += 300. / 111000;
  map.visitor->OnUpdateLocationInformation(fix, 240);
  int seconds = 0;
  for (; std::abs(Location().latitude - fix.latitude) > 5e-5 && seconds < 100; ++seconds)
    WalkOn({1e-5, 0}, 1);
  EXPECT_GE(seconds, 300 / 8);
  EXPECT_LE(seconds, 80);
  Close();
}

// The position leaps, and back after five seconds.
TEST_F(Walk, LeavesOutAPositionThatLeaps) {
  Open();
  const double start = fix.latitude;
  for (const double metres : {300., -300., 80., -80.}) {
    WalkOn({1e-5, 0}, 5);
    fix.latitude += metres / 111000;
    map.visitor->OnUpdateLocationInformation(fix, 1);
    for (int frame = 0; frame < 150; ++frame) Frame();
    EXPECT_LT((Location().latitude - start) * 111000, 40) << metres;
  }
  WalkOn({1e-5, 0}, 5);
  Settle();
  map.city->ForEachBlock([&](const CityBlock& block) {
    if (block.visited()) EXPECT_TRUE(around.contains(block.uniqId()));
  });
  EXPECT_NEAR(Location().latitude, fix.latitude, 1e-5);
  Close();
}

// A receiver's positions are off by some metres, and more so each second. The figure goes evenly all the
// same.
TEST_F(Walk, GoesEvenlyWhateverTheReceiverTells) {
  Open();
  constexpr double kPace = 1.4, kJitter = 10;
  std::minstd_rand random;
  std::normal_distribution<double> error(0, 1.5);
  const GeoPoint start = fix;
  int still = 0, frames = 0;
  float fastest = 0;
  for (int second = 1; second <= 120; ++second) {
    fix = start + GeoPoint{(second * kPace + error(random)) / 111'000, error(random) / 90'000};
    map.visitor->OnUpdateLocationInformation(fix, 1, kJitter);
    for (int frame = 0; frame < 30; ++frame) {
      Frame();
      if (second <= 20) continue;  // it has set off by then
      const float pace = character().speedKPH() / 3.6f;
      ++frames;
      still += pace < .3f;
      fastest = std::max(fastest, pace);
    }
  }
  EXPECT_LT(still, frames / 20);
  EXPECT_LT(fastest, 3);
  Close();
}

// At any speed, a foot that touches the ground stays in its place, even between two positions.
TEST_F(Walk, SetsItsFeetOnTheGround) {
  Open();
  character().SetDisplayMode(DisplayMode::Display3D);
  const engine::Object& figure = *character().GetViewTransform();
  struct Leader : engine::Component {
    explicit Leader(CharacterObjectController& led) : character(led) {}
    void OnUpdate() override {
      const float seconds = engine::Engine::Current().clock().delta;
      if (pace > 0) character.Lead(character.position() + glm::vec3(0, 0, pace * seconds));
    }
    CharacterObjectController& character;
    float pace = 0;
  };
  Leader& keys = field->Add<Leader>(character());
  centreFollowsPlayer = false;
  const auto sole = [&](const std::string& leg) { return figure.Find(leg)->TransformPoint({0, -2.1f, 0}); };
  for (const bool hasKeys : {false, true}) {
    for (const float pace : {.7f, 1.4f, 3.f, 4.f}) {
      constexpr int kBefore = 5, kSeconds = 10;
      float slid = 0;
      keys.pace = hasKeys ? pace : 0;
      for (int frame = 0; frame < 30 * (kBefore + kSeconds); ++frame) {
        if (!hasKeys && frame % 30 == 0) {
          fix.latitude += pace / 111000;
          map.visitor->OnUpdateLocationInformation(fix, 1);
        }
        const std::string lower = sole("LeftLeg").y < sole("RightLeg").y ? "LeftLeg" : "RightLeg";
        const float trodden = sole(lower).z;
        Frame();
        if (frame >= 30 * kBefore) slid += std::abs(sole(lower).z - trodden);
      }
      EXPECT_LT(slid / kSeconds, pace * .3f) << pace << " m/s, " << (hasKeys ? "by keys" : "on foot");
    }
  }
  Close();
}

TEST_F(Walk, BeginsWithTheMap) {
  Open();
  CityBlockVisitor& visitor = *map.visitor;
  visitor.SetListening(false);
  visitor.OnUpdateLocationInformation({35.6815, 139.7674}, 60);
  EXPECT_FALSE(character().isMoving());
  const Places before = Painted();
  character().SetPositionAndRotation({100, 0, 0}, glm::identity<glm::quat>());
  Settle();
  EXPECT_EQ(Painted(), before);
  visitor.SetListening(true);
  Settle();
  EXPECT_GT(Painted().size(), before.size());
  visitor.OnUpdateLocationInformation({35.6817, 139.7674}, 60);
  EXPECT_TRUE(character().isMoving());
  Close();
}

}  // namespace

}  // namespace field
