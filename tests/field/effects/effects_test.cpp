#include <gtest/gtest.h>

#include <fstream>

#include "engine/render/camera.h"
#include "engine/render/scene_drawer.h"
#include "engine/scene/catalogue.h"
#include "field/effects/effect_manager.h"
#include "field/effects/energy_ball_manager.h"
#include "field/effects/popup_label_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "masterdata/forms/table_error.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/field/camera/field_camera_test.h"
#include "tests/field/watcher.h"
#include "tests/support/log_guard.h"

using namespace field;
using engine::Object;

namespace {

constexpr float kFrame = 1 / 30.f;

class EffectsTest : public testing::Test {
 protected:
  EffectsTest() {
    engine::Catalogue::Current().SetAssets("assets");
    map.centre = Object::Create("map").Add<field::MapLocationObserver>();
    effects = Object::Create("effects").Add<EffectManager>(map);
    balls = Object::Create("balls").Add<EnergyBallManager>(map);
    balls->SetTargetPosition(glm::vec3(0));
    Pass(.1f);
  }
  void Pass(float seconds) {
    for (float t = 0; t < seconds; t += kFrame) engine.Step(kFrame);
  }
  std::size_t playing() const { return effects->object().children().size() - effects->idleCount(); }

  Map map;
  engine::Engine engine;
  RecordingRenderer drawn;
  engine::SceneDrawer drawer{drawn};
  engine::Ref<EffectManager> effects;
  engine::Ref<EnergyBallManager> balls;
};

const field::MeshData kGround{.vertices = {{-50, 0, -50}, {-50, 0, 50}, {50, 0, 50}, {50, 0, -50}},
                              .uv = {},
                              .triangles = {0, 1, 2, 0, 2, 3}};

}  // namespace

TEST_F(EffectsTest, EveryEffectOfTheGameEndsAndLeavesNothing) {
  const std::size_t before = engine.objectCount();
  for (const auto& [name, parts] : effects->table()) effects->CreateEffectOneShot(name, {});
  EXPECT_EQ(playing(), effects->table().size());
  Pass(25);
  EXPECT_EQ(playing(), 0u);
  Pass(35);
  EXPECT_EQ(engine.objectCount(), before) << "idle ones go after a while";
}

TEST_F(EffectsTest, PlaysUntilStoppedAndThenFades) {
  auto effect = effects->CreateEffect("500100601", [] { return field::EffectPlace{{1, 2, 3}}; });
  ASSERT_TRUE(effect);
  Pass(20);
  EXPECT_EQ(effect->object().position(), glm::vec3(1, 2, 3));
  EffectManager::DestroyEffect(effect, false);
  EXPECT_FALSE(effect);
  Pass(.5f);
  EXPECT_EQ(playing(), 1u) << "its last particles are still there";
  Pass(3);
  EXPECT_EQ(playing(), 0u);
}

TEST_F(EffectsTest, EndsWithTheObjectItIsAttachedTo) {
  Object& box = Object::Create("box");
  auto effect = effects->CreateEffect("500101001", box);
  Pass(.1f);
  engine::Destroy(box);
  Pass(.1f);
  EXPECT_FALSE(effect);
  EffectManager::DestroyEffect(effect, true);
  effects->CreateEffectOneShot("500101001", {});
  EXPECT_EQ(playing(), 1u);
}

// The owner of an effect may stop it as late as in OnDestroy.
TEST_F(EffectsTest, CanBeStoppedWhileItsParentGoes) {
  struct Owner : engine::Component {
    EffectManager::Player effect;
    void OnDestroy() override { EffectManager::DestroyEffect(effect, true); }
  };
  Object& box = Object::Create("box");
  box.Add<Owner>().effect = effects->CreateEffect("500101001", box);
  Pass(.1f);
  engine::Destroy(box);
  Pass(.1f);
  EXPECT_EQ(playing(), 0u);
  effects->CreateEffectOneShot("500101001", {});
  EXPECT_EQ(playing(), 1u);
  Pass(60);
}

TEST_F(EffectsTest, AnUnknownNameShowsNothing) {
  ExpectError unknown("there is no effect ");
  EXPECT_FALSE(effects->CreateEffect("500199999", effects->object()));
  effects->CreateEffectOneShot("", {});
  EXPECT_EQ(playing(), 0u);
}

TEST_F(EffectsTest, StaysInPlaceWhenTheOriginMoves) {
  Object& box = Object::Create("box");
  box.SetPosition({5, 0, 0});
  auto attached = effects->CreateEffect("500101001", box);
  auto lone = effects->CreateEffect("500101001", effects->object(), {.position = {7, 0, 0}});
  map.centre->OnInitializeGPSManager({{35, 139}});
  map.centre->ResetGameCenter({100, 0});
  EXPECT_NEAR(lone->object().position().x, 7 - 100, .01f);
  EXPECT_EQ(attached->object().position().x, 5) << "the box moves itself, and the effect with it";
}

// An hour's walk paints something every seven seconds.
TEST_F(EffectsTest, FiveHundredPaintsLeaveNothingBehind) {
  const std::size_t before = engine.objectCount();
  std::size_t most = 0;
  for (int paint = 0; paint < 500; ++paint) {
    effects->CreateEffectOneShot("PaintBurst", {.position = {paint, 0, 0}});
    balls->Put(kGround, {}, EnergyBallManager::Kind::None);
    Pass(7.2f);
    most = std::max(most, engine.objectCount());
  }
  EXPECT_LE(most, before + 8) << "one burst, used again and again";
  Pass(40);
  EXPECT_EQ(engine.objectCount(), before);
  EXPECT_EQ(balls->aliveCount(), 0);
}

TEST_F(EffectsTest, EnergyBallsReachTheirTarget) {
  const glm::vec3 target(10, 30, 20);
  balls->SetTargetPosition(target);
  int asked = 0, arrived = 0;
  balls->SetListenerOfFinish([&](const glm::vec3& position, EnergyBallManager::Kind) {
    ++asked;
    if (glm::distance(position, target) > 5) return false;
    ++arrived;
    return true;
  });
  balls->Put(kGround, {}, EnergyBallManager::Kind::Hp);
  const int started = balls->aliveCount();
  EXPECT_GT(started, 20);
  Pass(4);
  EXPECT_EQ(balls->aliveCount(), 0);
  EXPECT_EQ(arrived, started);
  EXPECT_GT(asked, arrived);
}

TEST_F(EffectsTest, EnergyBallsAreOnlyWhereTheyHaveATarget) {
  balls->Put(kGround, {}, EnergyBallManager::Kind::None);
  balls->SetTargetPosition({});
  EXPECT_EQ(balls->aliveCount(), 0);
  balls->Put(kGround, {}, EnergyBallManager::Kind::None);
  EXPECT_EQ(balls->aliveCount(), 0);
}

// Only the fronts of triangles are drawn.
TEST_F(EffectsTest, EnergyBallsFaceTheCamera) {
  Object& eye = Object::Create("eye");
  eye.Add<engine::Camera>();
  for (const glm::vec3 place : {glm::vec3(0, 250, 0), {0, 60, -120}, {120, 10, 0}}) {
    eye.SetPosition(place);
    eye.SetRotation(engine::LookRotation(-place));
    balls->Put(kGround, {}, EnergyBallManager::Kind::None);
    float front = 0, back = 0;
    for (int frame = 0; frame < 90; ++frame) {
      Pass(.01f);
      for (const auto& item : drawn.items) {
        const auto corner = [&mesh = *item.mesh](std::size_t i) { return mesh.positions[mesh.indices[i]]; };
        for (std::size_t i = 0; i < item.mesh->indices.size(); i += 3) {
          const glm::vec3 a = corner(i), normal = glm::cross(corner(i + 1) - a, corner(i + 2) - a);
          const float towardsEye = glm::dot(normal, place - a);
          (towardsEye > 0 ? front : back) += std::abs(towardsEye);
        }
      }
    }
    EXPECT_GT(front, 10 * back);
  }
}

TEST_F(EffectsTest, FromAfarEnergyBallsDontCoverTheirBlock) {
  Object& eye = Object::Create("eye");
  eye.Add<engine::Camera>().farPlane = 3000;
  eye.SetPosition({0, 2000, 0});
  eye.SetRotation(engine::LookRotation({0, -1, 0}));
  balls->Put(kGround, {}, EnergyBallManager::Kind::None);
  Pass(.1f);
  float covered = 0;
  for (const auto& item : drawn.items) {
    const auto corner = [&mesh = *item.mesh](std::size_t i) { return mesh.positions[mesh.indices[i]]; };
    for (std::size_t i = 0; i < item.mesh->indices.size(); i += 3)
      covered += glm::length(glm::cross(corner(i + 1) - corner(i), corner(i + 2) - corner(i))) / 2;
  }
  EXPECT_GT(covered, 1000);
  EXPECT_LT(covered, 100 * 100);
}

// When the map is scaled down around a distant place, effects must stay at their places on the map.
TEST_F(FieldCameraTest, FromAfarEffectsStayOnTheirPlaceOfTheMap) {
  engine::Catalogue::Current().SetAssets("assets");
  auto& effects = Object::Create("effects").Add<EffectManager>(map);
  auto& numbers = Object::Create("numbers").Add<PopupLabelManager>(map);
  const glm::vec3 place(90'000, 0, 40'000);
  rig.zoom().SetZoomLevelIndex(4);
  main.SetMode(MainCamera::Percent, true);
  rig.SetMapScale(1 / 16.f);
  rig.target().SetRootAmount(place, false);
  Frame(90);
  effects.CreateEffectOneShot("PaintBurst", {.position = place + glm::vec3(160, 0, 0)});
  const auto flies =
      effects.CreateEffect("PaintBurst", [=] { return field::EffectPlace{place - glm::vec3(160, 0, 0)}; });
  Frame();
  EXPECT_LT(glm::distance(effects.object().children()[0]->position(), {10, 0, 0}), .1f);
  EXPECT_LT(glm::distance(flies->object().position(), {-10, 0, 0}), .1f);
  using Kind = PopupLabelManager::Kind;
  EXPECT_TRUE(numbers.Add(Kind::WalkStones, 3, place));
  EXPECT_FALSE(numbers.Add(Kind::WalkStones, 3, glm::vec3(0))) << "out of the picture";
}

TEST(EffectTable, NamesWhatIsWrong) {
  const std::string head = "effect\tshape\tcolour\tendColour\tlifetime\tduration\n";
  EXPECT_EQ(ReadEffects(head + "a\tspot\t#fff\t#000\t1\t2\na\tstar\t#fff\t#000\t1\t2\n").at("a").size(), 2u);
  EXPECT_EQ(ReadEffects(head + "a b\tspot\t#fff\t#000\t1\t2\nb\tstar\t#fff\t#000\t1\t2\n").at("b").size(),
            2u);
  for (const char* line :
       {"a\tcube\t#fff\t#000\t1\t2", "a\tspot\twhat\t#000\t1\t2", "a\tspot\t#fff\t#000\t0\t2",
        "a\tspot\t#fff\t#000\t1\t0", "a\tspot\t#fff\t#000\tx\t2"}) {
    EXPECT_THROW(ReadEffects(head + line), masterdata::TableError) << line;
  }
}

TEST_F(EffectsTest, ATableWithAFaultLeavesTheOneBefore) {
  const engine::TempFolder folder;
  const std::string file = folder / "effects.tsv";
  std::ofstream(file) << "effect\tshape\nPaintBurst\tcube\n";
  {
    ExpectError expected("there is no shape");
    effects->Load(file);
  }
  effects->CreateEffectOneShot("PaintBurst", {});
  EXPECT_EQ(playing(), 1u);
}

TEST_F(EffectsTest, NumbersRiseWhereSomebodySeesThem) {
  using Kind = PopupLabelManager::Kind;
  auto& numbers = Object::Create("numbers").Add<PopupLabelManager>(map);
  const glm::vec3 place(0, 0, 50);
  EXPECT_FALSE(numbers.Add(Kind::WalkStones, 3, place)) << "nobody looks";
  engine::Object::Create("eye").Add<engine::Camera>().isMain = true;
  EXPECT_FALSE(numbers.Add(Kind::WalkStones, 3, -place)) << "behind the viewer";
  const auto flying = [&] { return std::ranges::count_if(numbers.object().children(), &Object::activeSelf); };
  for (int round = 0; round < 2; ++round) {
    for (const Kind kind : {Kind::WalkStones, Kind::WalkStones, Kind::WalkingPoints})
      EXPECT_TRUE(numbers.Add(kind, 3, place));
    Pass(.5f);
    EXPECT_EQ(flying(), 3);
    Pass(1.5f);
    EXPECT_EQ(flying(), 0);
  }
  EXPECT_EQ(numbers.object().children().size(), 3u) << "they are used again";
}
