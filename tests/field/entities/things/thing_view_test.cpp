#include "field/entities/things/thing_view.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "engine/render/mesh.h"
#include "engine/render/picture.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/screen.h"
#include "engine/render/texture.h"
#include "field/blocks/block_resource_manager.h"
#include "field/look/box_models.h"
#include "tests/engine/render/offscreen.h"

namespace field {

namespace {

constexpr int kSignpost = 302000102, kGift = 600010001;

}  // namespace

// Of an animal that became see-through, only the legs would be left.
TEST(ThingView, OnlyWhatGivesWayBecomesSeeThroughInFrontOfThePlayer) {
  engine::Engine engine;
  engine::Offscreen display{engine::Screen::size()};
  AddBlockShaders(*display.renderer);
  AddDistantShader(*display.renderer);
  engine::SceneDrawer drawer{*display.renderer};
  BlockMaterials& materials = engine::Object::Create("resources").Add<BlockResourceManager>().materials();
  engine::Object& eye = engine::Object::Create("eye");
  eye.Add<engine::Camera>().isMain = true;
  ThingView& thing = engine::Object::Create("thing").Add<ThingView>();
  const auto draw = [&](float aside, float player) {
    materials.player = glm::vec3(aside, 0, player);
    engine.Step(1 / 30.f);
    return display.renderer->Read()->pixels;
  };
  for (const float distance : {ThingView::kModelReach / 2, ThingView::kModelReach * 1.5f}) {
    eye.SetPosition({0, 5, -distance});
    for (const bool givesWay : {false, true}) {
      thing.SetModel(kSignpost, {.makesRoom = false, .givesWay = givesWay});
      const auto behindPlayer = draw(0, -20), inFront = draw(0, 20);
      EXPECT_EQ(behindPlayer != inFront, givesWay) << distance;
      EXPECT_EQ(behindPlayer, draw(thing.radius() + 2, 3)) << distance << ": it hides nobody beside it";
    }
  }
}

TEST(ThingView, ThePlayerNeverRestsInAThingThatMakesRoom) {
  engine::Engine engine;
  engine::Offscreen display{engine::Screen::size()};
  AddBlockShaders(*display.renderer);
  engine::SceneDrawer drawer{*display.renderer};
  BlockMaterials& materials = engine::Object::Create("resources").Add<BlockResourceManager>().materials();
  engine::Object& eye = engine::Object::Create("eye");
  eye.Add<engine::Camera>().isMain = true;
  eye.SetPosition({0, 5, -40});
  ThingView& thing = engine::Object::Create("thing").Add<ThingView>();
  thing.SetModel(kSignpost, {});
  for (int x = -12; x <= 12; x += 3) {
    for (int z = -12; z <= 12; z += 3) {
      materials.player = glm::vec3(x, 0, z);
      for (int step = 0; step < 10; ++step) engine.Step(.1f);
      EXPECT_GT(glm::distance(thing.place(), *materials.player), thing.radius()) << x << ", " << z;
    }
  }
}

TEST(ThingForms, TheLidBesideAnOpenedBoxDoesNotWidenItsShadow) {
  const ThingForms closed(kGift), opened(OpenedBox(kGift));
  EXPECT_NEAR(opened.shadow->bounds.max.x, closed.shadow->bounds.max.x, .5f);
  EXPECT_GT(opened.shadow->bounds.max.x, 3);
}

}  // namespace field
