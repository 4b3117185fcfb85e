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
    MapLocationObserver::sources = {
        .hasPlayer = [this] { return hasPlayer; },
        .restingCamera = [this] { return camera; },
        .beforeReset =
            [this](const glm::vec3& shift, const Location& location) {
              story.push_back("tiles");
              EXPECT_EQ(location, observer.centerLocation());
              EXPECT_EQ(shift, -*camera);
            },
    };
    observer.m_RestartTime = 1;
    for (const char* name : {"map", "blocks"}) {
      MapLocationObserver::AddListenerOfReset(observer, [this, name](const glm::vec3& shift) {
        story.push_back(name);
        if (camera) camera = *camera + shift;
      });
    }
  }
  ~GameCentre() override { MapLocationObserver::sources = {}; }

  // Whether the centre moved within this time.
  bool Moves(float seconds = .1f) {
    story.clear();
    engine.Step(seconds);
    return !story.empty();
  }

  bool hasPlayer = true;
  std::optional<glm::vec3> camera;
  std::vector<std::string> story;
  engine::Engine engine;
  MapLocationObserver& observer = engine::Object::Create("observer").Add<MapLocationObserver>();
};

}  // namespace

TEST_F(GameCentre, IsFirstWhereThePlayerIs) {
  int told = 0;
  observer.m_OnInitialized.Add([&](MapLocationObserver& o) {
    ++told;
    EXPECT_EQ(o.centerLocation(), kTokyo);
  });
  observer.OnInitializeGPSManager(kTokyo);
  observer.OnInitializeGPSManager(Location{1, 2});
  EXPECT_EQ(told, 1);
  EXPECT_EQ(observer.centerLocation(), kTokyo);
}

TEST_F(GameCentre, IsFirstOffTheCoastWithoutAPlayer) {
  hasPlayer = false;
  observer.OnInitializeGPSManager(kTokyo);
  EXPECT_EQ(observer.centerLocation(), kStart);
}

TEST_F(GameCentre, IsNotInTheOceanWhenLocationFails) {
  observer.OnInitializeGPSManager(std::nullopt);
  EXPECT_EQ(observer.centerLocation(), kStart);
}

TEST_F(GameCentre, FollowsACameraThatRestsFarAway) {
  observer.OnInitializeGPSManager(kTokyo);
  observer.m_CheckDistance = 300;
  const struct {
    std::optional<glm::vec3> camera;
    bool moves;
  } cases[] = {
      {std::nullopt, false},  {{{299.9f, 0, -299.9f}}, false}, {{{300, 0, 0}}, true},
      {{{0, 0, -300}}, true}, {{{-4000, 0, 25}}, true},
  };
  for (const auto& c : cases) {
    camera = c.camera;
    const Location before = observer.centerLocation();
    const Location expected = tiles::Convert::WorldPositionToLocation(before, camera.value_or(glm::vec3(0)));
    EXPECT_EQ(Moves(), c.moves);
    if (!c.moves) continue;
    EXPECT_EQ(observer.centerLocation(), expected);
    EXPECT_THAT(story, ElementsAre("tiles", "map", "blocks"));
    Moves(1);
  }
}

TEST_F(GameCentre, RestsAfterAMove) {
  const auto away = [&] { camera = glm::vec3(5000, 0, 0); };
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
