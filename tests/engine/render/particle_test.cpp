#include <gtest/gtest.h>

#include "engine/render/particle_system.h"
#include "engine/render/ribbon.h"
#include "engine/render/scene_drawer.h"

using namespace engine;

namespace {

constexpr float kFrame = 1 / 32.f;

class ParticleTest : public testing::Test {
 protected:
  // Creates an effect that emits particles for two seconds. Each of them lives for one second.
  static ParticleSystem& System(Object* parent = nullptr) {
    auto& system = Object::Create("effect", parent).Add<ParticleSystem>();
    system.duration = 2;
    system.lifetime = 1;
    system.rate = 8;
    return system;
  }
  void Pass(float seconds) {
    for (float t = 0; t < seconds; t += kFrame) engine.Step(kFrame);
  }

  Engine engine;
  std::unique_ptr<Renderer> renderer = MakeNullRenderer();
  SceneDrawer drawer{*renderer};
};

TEST_F(ParticleTest, LivesForItsDurationAndTheLastParticle) {
  ParticleSystem& system = System();
  Pass(1);
  EXPECT_FALSE(system.isAlive()) << "waits for Play";
  system.Play();
  EXPECT_TRUE(system.isAlive()) << "from the first moment on, though nothing is out yet";
  Pass(1.5f);
  EXPECT_TRUE(system.isEmitting());
  EXPECT_NEAR(system.particleCount(), 8, 1);
  Pass(1);
  EXPECT_FALSE(system.isEmitting());
  EXPECT_TRUE(system.isAlive());
  Pass(.6f);
  EXPECT_FALSE(system.isAlive());
}

TEST_F(ParticleTest, ALoopEndsOnlyWhenStopped) {
  ParticleSystem& system = System();
  system.loop = true;
  system.rate = 0;
  system.burst = 3;
  system.Play();
  EXPECT_EQ(system.particleCount(), 3u);
  Pass(1.5f);
  EXPECT_EQ(system.particleCount(), 0u);
  EXPECT_TRUE(system.isAlive());
  Pass(.6f);
  EXPECT_EQ(system.particleCount(), 3u) << "each round begins with its burst";
  system.StopEmitting();
  EXPECT_TRUE(system.isAlive());
  Pass(1.1f);
  EXPECT_FALSE(system.isAlive());
}

TEST_F(ParticleTest, ChildrenPlayStopAndCountWithTheirParent) {
  ParticleSystem& parent = System();
  ParticleSystem& child = System(&parent.object());
  child.duration = 4;
  parent.Play();
  EXPECT_TRUE(child.isEmitting());
  Pass(3.5f);
  EXPECT_FALSE(parent.isEmitting());
  EXPECT_TRUE(parent.isAlive()) << "its child still is";
  parent.StopAndClear();
  EXPECT_FALSE(parent.isAlive());
  EXPECT_EQ(child.particleCount(), 0u);
}

TEST_F(ParticleTest, DeactivatesItsObjectOnceItHasPlayed) {
  ParticleSystem& system = System();
  system.deactivatesWhenStopped = true;
  ParticleSystem& child = System(&system.object());
  child.duration = 3;
  Pass(1);
  EXPECT_TRUE(system.object().activeSelf()) << "it hasn't played yet";
  system.Play();
  Pass(3.5f);
  EXPECT_TRUE(system.object().activeSelf());
  Pass(.7f);
  EXPECT_FALSE(system.object().activeSelf());

  system.object().SetActive(true);
  Pass(kFrame);
  EXPECT_TRUE(system.object().activeSelf()) << "can be used again";
}

TEST_F(ParticleTest, APauseOfManyRoundsIsCaughtUpWithoutAFlood) {
  ParticleSystem& system = System();
  system.loop = true;
  system.duration = .01f;
  system.burst = 1000;
  system.rate = 1e9f;
  system.Play();
  engine.Step(100);
  EXPECT_LE(system.particleCount(), 1000u);
}

TEST_F(ParticleTest, ATrailForgetsAndClears) {
  Trail& trail = Object::Create("runner").Add<Trail>();
  trail.lifetime = 1;
  const auto run = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      trail.object().SetPosition(trail.object().position() + glm::vec3(1, 0, 0));
      engine.Step(.125f);
    }
  };
  run(40);
  EXPECT_EQ(trail.pointCount(), 8u);
  trail.Clear();
  EXPECT_EQ(trail.pointCount(), 0u);
  run(2);
  Pass(2);
  EXPECT_EQ(trail.pointCount(), 1u) << "standing still it has no length";
}

}  // namespace
