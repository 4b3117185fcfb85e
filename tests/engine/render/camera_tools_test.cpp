/*
 * Checks that requested screenshots are taken one per frame and leave the visible picture alone.
 * Each step of the engine draws through the scene drawer into an invisible window, and the test
 * reads the middle pixel back.
 */
#include <gmock/gmock.h>

#include "engine/render/scene_drawer.h"
#include "engine/render/screen.h"
#include "engine/render/screenshot.h"
#include "engine/render/texture.h"
#include "tests/engine/render/offscreen.h"
#include "tests/support/log_guard.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class CameraTools : public testing::Test {
 protected:
  CameraTools() { Screen::SetSize({32, 32}); }
  Camera& Eye(const glm::vec4& background) {
    Camera& camera = Object::Create("eye").Add<Camera>();
    camera.background = background;
    return camera;
  }
  glm::ivec3 Seen(const Target& target = {}) {
    const auto picture = offscreen.renderer->Read(target);
    const std::uint8_t* p = &picture->pixels[(16 * picture->width + 16) * 4];
    return {p[0], p[1], p[2]};
  }

  // The order matters: the drawer takes the renderer by reference, so the window and renderer come
  // first and go last.
  Offscreen offscreen{{32, 32}};
  Engine engine;
  SceneDrawer drawer{*offscreen.renderer};
};

TEST_F(CameraTools, PicturesAreTakenOneAFrame) {
  Eye({1, 0, 0, 1});
  auto& shots = Eye({0, 0, 0, 1}).object().Add<Screenshot>();
  std::vector<glm::ivec3> taken;
  for (int green : {0, 1}) {
    // Both requests wait before the first frame; their backgrounds differ only in green, which
    // tells which one was served.
    shots.RequestTake(
        {{0, green, 1, 1}, [&](const auto& picture) { taken.push_back(Seen({picture, nullptr})); }});
  }
  engine.Step(.1f);
  EXPECT_THAT(taken, ElementsAre(glm::ivec3(0, 0, 255)));
  engine.Step(.1f);
  engine.Step(.1f);
  EXPECT_THAT(taken, ElementsAre(glm::ivec3(0, 0, 255), glm::ivec3(0, 255, 255)));
  EXPECT_EQ(Seen(), glm::ivec3(255, 0, 0)) << "the player sees nothing of it";
}

}  // namespace
