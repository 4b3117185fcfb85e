#include "field/world/map_location_observer.h"

#include <gmock/gmock.h>

#include "tiles/convert.h"

using namespace field;
using testing::ElementsAre;

namespace {

using Location = engine::GeoPoint;
constexpr Location kTokyo{35.681236, 139.767125}, kStart{38.313144, 137.331477};

class GameCentre : public testing::Test {
 protected:
  GameCentre() {
    observer.restartTime = 1;
    for (const char* name : {"map", "blocks"}) {
      observer.AddListenerOfReset(observer, [this, name](const glm::vec3& shift) {
        story.push_back(name);
        // When listeners hear of a new centre, the grid must already know the new place of this tile.
        constexpr glm::ivec3 kTile(29102, 12903, 15);
        const Location middle =
            tiles::Convert::PixelCoord2Location({(kTile.x + .5) * 256, (kTile.y + .5) * 256}, kTile.z);
        const glm::vec3 at = tiles::Convert::CalculateWorldPosition(observer.centerLocation(), middle);
        EXPECT_LT(glm::distance(observer.grid().CentreOf(kTile), at), 10);
        if (story.size() == 1) camera.SetPosition(camera.position() + shift);
      });
    }
  }
  void RestAt(const glm::vec3& position) {
    camera.SetPosition(position);
    observer.SetCamera(&camera, true);
  }

  // Whether the centre moves within this time.
  bool Moves(float seconds = .1f) {
    story.clear();
    engine.Step(seconds);
    return !story.empty();
  }

  std::vector<std::string> story;
  engine::Engine engine;
  engine::Object& camera = engine::Object::Create("camera");
  MapLocationObserver& observer = engine::Object::Create("observer").Add<MapLocationObserver>();
};

}  // namespace

// Coarse tiles extend beyond the line where the map's coordinates wrap around.
TEST_F(GameCentre, HasTheNearestCopyOfATileAroundIt) {
  observer.OnInitializeGPSManager(kTokyo);
  for (const int zoom : {3, 5}) {
    const int last = (1 << zoom) - 1;
    const TileRect west = observer.grid().RectOf({last, 3, zoom}),
                   east = observer.grid().RectOf({0, 3, zoom});
    EXPECT_EQ(east.min.x, west.min.x + west.width) << zoom;
  }
}

TEST_F(GameCentre, IsFirstWhereThePlayerIs) {
  int told = 0;
  observer.onInitialized.Add([&](MapLocationObserver& o) {
    ++told;
    EXPECT_EQ(o.centerLocation(), kTokyo);
  });
  observer.OnInitializeGPSManager(kTokyo);
  observer.OnInitializeGPSManager(Location{1, 2});
  EXPECT_EQ(told, 1);
  EXPECT_EQ(observer.centerLocation(), kTokyo);
}

TEST_F(GameCentre, IsNotInTheOceanWhenLocationFails) {
  observer.OnInitializeGPSManager(std::nullopt);
  EXPECT_EQ(observer.centerLocation(), kStart);
}

TEST_F(GameCentre, FollowsACameraThatRestsOrIsTooFarAway) {
  observer.OnInitializeGPSManager(kTokyo);
  observer.checkDistance = 300;
  const struct {
    glm::vec3 camera;
    bool rests, moves;
  } cases[] = {
      {{299.9f, 0, -299.9f}, true, false}, {{300, 0, 0}, true, true},   {{0, 0, -300}, true, true},
      {{-4000, 0, 25}, true, true},        {{300, 0, 0}, false, false}, {{300'000, 0, 0}, false, true},
  };
  for (const auto& c : cases) {
    camera.SetPosition(c.camera);
    observer.SetCamera(&camera, c.rests);
    const Location before = observer.centerLocation();
    const Location expected = tiles::Convert::WorldPositionToLocation(before, camera.position());
    EXPECT_EQ(Moves(), c.moves);
    if (!c.moves) continue;
    EXPECT_EQ(observer.centerLocation(), expected);
    EXPECT_THAT(story, ElementsAre("map", "blocks"));
    Moves(1);
  }
}

TEST_F(GameCentre, RestsAfterAMove) {
  const auto away = [&] { RestAt({5000, 0, 0}); };
  observer.OnInitializeGPSManager(kTokyo);
  away();
  EXPECT_TRUE(Moves());
  away();
  EXPECT_FALSE(Moves(.9f));
  EXPECT_FALSE(Moves(.2f));
  EXPECT_TRUE(Moves());

  away();
  EXPECT_FALSE(Moves());
  observer.SetEnabled(false);
  observer.SetEnabled(true);
  EXPECT_TRUE(Moves()) << "being switched on ends the rest";
}
