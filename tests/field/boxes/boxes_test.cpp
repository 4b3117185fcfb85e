/*
 * Lets time pass on a map with treasure boxes and checks that a box gives way to an effect, and
 * that no effect stays behind. One manager takes the orders, a second holds the standing boxes and
 * a third the effects; the fixture enters the latter two in the map. A box stands until a target
 * is set, and then the test steps the engine to see it go.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/scene/catalogue.h"
#include "field/boxes/treasure_box_effect_manager.h"
#include "field/entities/things/treasure_box_object_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"

using namespace field;
using engine::Object;
using field::EffectManager;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class BoxesTest : public testing::Test {
 protected:
  void Pass(float seconds) {
    // Many small steps instead of a long one, so that what follows from one update can happen in a
    // later one.
    for (float t = 0; t < seconds; t += .05f) engine.Step(.05f);
  }
  // Returns the id and the model of each box on the map.
  std::vector<std::string> Standing() const {
    std::vector<std::string> boxes;
    objects.live().ForEach([&](const std::string& id, const auto& box) {
      boxes.push_back(fmt::format("{} {}", id, box.look().modelId));
    });
    return boxes;
  }

  template <class Manager, class... Parts>
  static Manager& Make(const Parts&... parts) {
    // The members below are initialised through this function, so the assets are set before the
    // first manager is built.
    engine::Catalogue::Current().SetAssets("assets");
    return Object::Create("manager").Add<Manager>(parts...);
  }

  Map map;
  engine::Engine engine;
  // Members are built in the order of their declaration. The map and the engine stand first, and
  // each of the next three lines enters its manager in the map before the following one is built.
  MapLocationObserver& centre = *(map.centre = Make<MapLocationObserver>());
  TreasureBoxObjectManager& objects = *(map.boxObjects = Make<TreasureBoxObjectManager>(map));
  EffectManager& effects = *(map.effects = Make<EffectManager>(map));
  TreasureBoxEffectManager& treasures = Make<TreasureBoxEffectManager>(map);
};

}  // namespace

TEST_F(BoxesTest, WhatABoxHeldFliesToItsTarget) {
  treasures.Put("mine", 600003001, {50, 0, 50}, {});
  Pass(2);
  EXPECT_THAT(Standing(), ElementsAre("mine 600003001")) << "it waits for a target";
  constexpr glm::vec3 kTarget(0, 30, 0);
  float nearest = 1000;
  treasures.SetTargetPosition(kTarget);
  treasures.SetListenerOfFinish([&](const glm::vec3& at) {
    // Holds the latest distance, not the least one, so the check at the end is about the last
    // place that was told.
    nearest = glm::distance(at, kTarget);
    return nearest < 5;
  });
  Pass(1.1f);
  EXPECT_THAT(Standing(), IsEmpty());
  // Finished effects remain as idle children, so those in use are the difference.
  EXPECT_EQ(effects.object().children().size() - effects.idleCount(), 1u);
  Pass(4);
  EXPECT_LT(nearest, 5);
  EXPECT_EQ(effects.object().children().size(), effects.idleCount()) << "nothing is left";
}

TEST_F(BoxesTest, AnEmptyBoxGoesUpInAPuff) {
  treasures.PutNonEffective({}, {});
  treasures.PutNonEffective({}, {});
  // Boxes without an id of their own get numbered ones, so two can stand in the same place.
  EXPECT_THAT(Standing(), ElementsAre("DUMMY-1 600010001", "DUMMY-2 600010001"));
  treasures.SetTargetPosition(glm::vec3(0));
  Pass(1.1f);
  EXPECT_THAT(Standing(), IsEmpty());
  EXPECT_EQ(effects.object().children().size() - effects.idleCount(), 2u);
  Pass(4);
  EXPECT_EQ(effects.object().children().size(), effects.idleCount());

  treasures.Put("mine", 600001001, {}, {});
  EXPECT_THAT(Standing(), ElementsAre("mine 600001001"));
  treasures.Clear();
  // Clear works at once: no time passes before this check, and no target was set.
  EXPECT_THAT(Standing(), IsEmpty());
  Pass(3);
  EXPECT_EQ(effects.object().children().size(), effects.idleCount());
}
