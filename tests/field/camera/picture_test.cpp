#include "engine/render/drawable.h"
#include "engine/render/mesh.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/texture.h"
#include "engine/scene/maths.h"
#include "field/camera/cross_fade_camera.h"
#include "tests/engine/render/offscreen.h"
#include "tests/field/camera/field_camera_test.h"

using namespace field;

namespace {

// Returns a mesh of coloured boxes, whose triangles are clockwise from outside.
std::shared_ptr<engine::Mesh> Boxes(const std::vector<std::pair<engine::Bounds, std::uint32_t>>& boxes) {
  auto mesh = std::make_shared<engine::Mesh>();
  for (const auto& [box, colour] : boxes) {
    for (int axis = 0; axis < 3; ++axis) {
      for (int side = 0; side < 2; ++side) {
        const auto first = static_cast<std::uint32_t>(mesh->positions.size());
        for (int corner = 0; corner < 4; ++corner) {
          glm::vec3 at;
          at[axis] = side ? box.max[axis] : box.min[axis];
          at[(axis + 1) % 3] = corner & 1 ? box.max[(axis + 1) % 3] : box.min[(axis + 1) % 3];
          at[(axis + 2) % 3] = corner & 2 ? box.max[(axis + 2) % 3] : box.min[(axis + 2) % 3];
          mesh->positions.push_back(at);
          mesh->colours.push_back(colour);
        }
        for (const int i : side ? std::array{0, 1, 2, 2, 1, 3} : std::array{0, 2, 1, 1, 2, 3}) {
          mesh->indices.push_back(first + i);
        }
      }
    }
  }
  mesh->RecomputeBounds();
  return mesh;
}

// A chequered ground with a figure on it.
class Picture : public FieldCameraTest {
 protected:
  Picture() {
    AddTurnShader(*display.renderer);
    std::vector<std::pair<engine::Bounds, std::uint32_t>> squares;
    for (int x = -20; x < 20; ++x) {
      for (int z = -20; z < 20; ++z) {
        const glm::vec3 corner(x * 25, 0, z * 25);
        squares.push_back({{corner - glm::vec3(0, 1, 0), corner + glm::vec3(24, 0, 24)},
                           (x + z) % 2 == 0 ? 0xffa8d6b8 : 0xffd0dcdc});
      }
    }
    const auto material = std::make_shared<engine::Material>();
    ground.Add<engine::MeshView>(Boxes(squares), material);
    walker.Add<engine::MeshView>(
        Boxes({{{{-2, 0, -1}, {2, 7, 1}}, 0xffc06030}, {{{-1.5, 7, -1.5}, {1.5, 10, 1.5}}, 0xff90b0e0}}),
        material);
    centre.AddListenerOfReset(walker, [this](const glm::vec3& shift) {
      for (engine::Object* o : {&walker, &ground}) o->SetPosition(o->position() + shift);
      ++shifts;
    });
  }
  std::shared_ptr<engine::Texture> Take() {
    Frame();
    return display.renderer->Read();
  }
  // Returns the colour near the lower left corner.
  glm::vec3 Corner() {
    const auto picture = Take();
    const std::uint8_t* at = &picture->pixels[(picture->width * 800 + 60) * 4];
    return {at[0], at[1], at[2]};
  }

  engine::Offscreen display{{540, 960}};
  engine::SceneDrawer drawer{*display.renderer};
  engine::Object& ground = engine::Object::Create("ground");
  int shifts = 0;
};

}  // namespace

TEST_F(Picture, StaysWhenTheWorldShifts) {
  for (const int row : {11, 9, 7}) {
    centre.SetEnabled(false);
    const glm::vec3 place(3000, 0, -2000);
    for (engine::Object* o : {&walker, &ground}) o->SetPosition(place);
    rig.zoom().SetZoomLevelIndex(row);
    rig.turning().SetPivotAngle({30, 20});
    LookAtWalker();
    const auto before = Take();
    centre.SetEnabled(true);
    const auto after = Take();
    ASSERT_EQ(std::exchange(shifts, 0), 1);
    int differing = 0;
    for (std::size_t i = 0; i < before->pixels.size(); i += 4) {
      differing += !std::equal(&before->pixels[i], &before->pixels[i] + 4, &after->pixels[i]);
    }
    EXPECT_LT(differing, 50) << "pixels in row " << row;
  }
}

TEST_F(Picture, TheFieldFadesOverWhatComesNext) {
  LookAtWalker();
  const glm::vec3 before = Corner();
  map.crossFade->BeginCrossfade(10 * kFrame);
  Frame();
  ground.SetActive(false);
  map.crossFade->BeginCrossfade(10 * kFrame);  // a second fade begins during the first one
  Frame(3);
  const glm::vec3 meanwhile = Corner();
  Frame(10);
  const glm::vec3 after = Corner();
  ASSERT_GT(glm::distance(before, after), 10);
  EXPECT_LT(glm::distance(meanwhile, (before + after) / 2.f), 3) << "half the time has passed";
  EXPECT_EQ(display.renderer->lastFrame().commands, 0u) << "it costs nothing afterwards";
}

TEST_F(Picture, TheGroundIsSeenOnceWhileTheViewTurns) {
  walker.Get<engine::MeshView>()->SetEnabled(false);
  rig.turning().SetPivotAngle({35, 20});
  LookAtWalker();
  const std::array squares{glm::vec3(0xb8, 0xd6, 0xa8), glm::vec3(0xdc, 0xdc, 0xd0)};
  for (const int row : {8, 9}) {
    rig.zoom().SetZoomLevelIndex(row);
    int frames = 0;
    for (int frame = 0; frame < 30; ++frame) {
      const auto picture = Take();
      if (display.renderer->lastFrame().commands == 0) continue;
      ++frames;
      std::size_t mixed = 0;
      for (std::size_t i = 0; i < picture->pixels.size(); i += 4) {
        const std::uint8_t* at = &picture->pixels[i];
        mixed += std::ranges::none_of(squares, [at](const glm::vec3& square) {
          return glm::distance(square, {at[0], at[1], at[2]}) < 6;
        });
      }
      EXPECT_LT(mixed, picture->pixels.size() / 4 * .3) << "of two squares, to row " << row;
    }
    EXPECT_GT(frames, 5);
  }
}

TEST_F(Picture, ThePictureIsHeldUntilTheCut) {
  LookAtWalker();
  const glm::vec3 before = Corner();
  map.crossFade->Hold();
  Frame();
  ground.SetActive(false);
  Frame(10);
  map.crossFade->Hold();  // a second call keeps the first picture
  EXPECT_EQ(Corner(), before);
  map.crossFade->BeginCrossfade(10 * kFrame);
  Frame(4);
  const glm::vec3 meanwhile = Corner();
  Frame(10);
  const glm::vec3 after = Corner();
  EXPECT_LT(glm::distance(meanwhile, (before + after) / 2.f), 3);

  ground.SetActive(true);
  map.crossFade->Hold();
  Frame();
  ground.SetActive(false);
  Frame(60);
  EXPECT_EQ(Corner(), after) << "nobody has let it go";
}

TEST_F(FieldCameraTest, OnlyFiguresAreSeenWhileAPlayerIsMade) {
  const auto sees = [this](int layer) { return (main.cacheCamera().cullingMask >> layer & 1) != 0; };
  main.SetMode(MainCamera::Flight, true);
  EXPECT_TRUE(sees(0) && sees(field::kFigureLayer));
  main.SetMode(MainCamera::PlayerCreation, true);
  EXPECT_TRUE(!sees(0) && sees(field::kFigureLayer));
  main.SetMode(MainCamera::PlayerCreation, false);
  EXPECT_TRUE(sees(0) && !sees(kOverlayLayer));
  EXPECT_TRUE(main.IsMode(MainCamera::Flight));
}
