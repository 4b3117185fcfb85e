#include <gmock/gmock.h>

#include "engine/render/drawable.h"
#include "engine/render/mesh.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/screen.h"
#include "tests/support/log_guard.h"

using namespace engine;
using testing::ElementsAre;

namespace {

std::shared_ptr<Mesh> Square() {
  auto mesh = std::make_shared<Mesh>();
  mesh->positions = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
  mesh->indices = {0, 1, 2, 0, 2, 3};
  mesh->RecomputeBounds();
  return mesh;
}

// A renderer that only records what it is asked to draw.
class Notes : public Renderer {
 public:
  void AddShader(const std::string&, const Shader&) override {}
  void Draw(const View& view, std::span<const DrawItem> items) override {
    sizes.push_back(view.target.size());
    backgrounds.push_back(static_cast<int>(view.background.r));
    counts.push_back(static_cast<int>(items.size()));
  }
  void Run(const CommandList& commands) override { counts.push_back(-static_cast<int>(commands.size())); }
  std::shared_ptr<Texture> Read(const Target&) override { return nullptr; }

  std::vector<int> backgrounds, counts;
  std::vector<glm::ivec2> sizes;
};

class DrawerTest : public testing::Test {
 protected:
  Camera& Eye(int name, int order, std::uint32_t layers = ~0u) {
    Camera& camera = Object::Create("eye").Add<Camera>();
    camera.background.r = static_cast<float>(name);
    camera.drawOrder = order;
    camera.cullingMask = layers;
    return camera;
  }
  MeshView& Thing(const glm::vec3& at, int layer = 0) {
    Object& object = Object::Create("thing");
    object.SetLayer(layer);
    object.SetLocalPosition(at);
    return object.Add<MeshView>(Square(), std::make_shared<Material>());
  }
  void Frame() {
    notes.backgrounds.clear();
    notes.counts.clear();
    notes.sizes.clear();
    engine.Step(1 / 30.f);
  }

  Engine engine;
  Notes notes;
  SceneDrawer drawer{notes};
};

TEST_F(DrawerTest, CamerasDrawTheirLayersInTheirOrder) {
  Eye(1, 5, 1);
  Eye(2, -5, 2);
  Eye(3, 0).commands = {{}, {}};
  Thing({0, 0, 10});
  Thing({0, 0, 10}, 1);
  Thing({0, 0, 10}, 1);
  Frame();
  EXPECT_THAT(notes.backgrounds, ElementsAre(2, 3, 1));
  EXPECT_THAT(notes.counts, ElementsAre(2, 3, -2, 1)) << "commands run after the camera has drawn";
}

TEST_F(DrawerTest, ALowResolutionIsSpreadOverTheTarget) {
  Camera& camera = Eye(1, 0);
  camera.resolution = .5f;
  const float aspectRatio = camera.aspectRatio();
  const Ray corner = camera.ScreenRay(Screen::size());
  Frame();
  EXPECT_THAT(notes.sizes, ElementsAre(Screen::size() / 2));
  EXPECT_THAT(notes.counts, ElementsAre(0, -1));
  EXPECT_EQ(camera.aspectRatio(), aspectRatio);
  EXPECT_EQ(camera.ScreenRay(Screen::size()).direction, corner.direction) << "pointers hit what they did";
  camera.resolution = 1;
  Frame();
  EXPECT_THAT(notes.sizes, ElementsAre(Screen::size()));
}

TEST_F(DrawerTest, KnowsWhatACameraSaw) {
  Camera& camera = Eye(1, 0);
  MeshView &ahead = Thing({0, 0, 10}), &behind = Thing({0, 0, -10}), &hidden = Thing({0, 0, 10}, 3);
  camera.cullingMask = 1;
  Frame();
  EXPECT_TRUE(ahead.isVisible());
  EXPECT_FALSE(behind.isVisible());
  EXPECT_FALSE(hidden.isVisible());
  ahead.SetEnabled(false);
  Frame();
  Frame();
  EXPECT_FALSE(ahead.isVisible());
}

TEST_F(DrawerTest, SomeMaterialsShowOnlyNearby) {
  Camera& camera = Eye(1, 0);
  auto material = std::make_shared<Material>();
  material->reach = 50;
  MeshView& tree = Thing({0, 0, 60});
  tree.materials = {material};
  Frame();
  EXPECT_FALSE(tree.isVisible());
  camera.object().SetLocalPosition({0, 0, 20});
  Frame();
  EXPECT_TRUE(tree.isVisible());
}

TEST_F(DrawerTest, SourcesAreAskedWhileTheirHandleLives) {
  Eye(1, 0);
  const auto material = std::make_shared<Material>();
  const auto add = [&](std::vector<DrawItem>& items) {
    DrawItem& item = items.emplace_back();
    item.mesh = Square();
    item.material = material;
    item.place[3] = {0, 0, 5, 1};
  };
  auto source = AddDrawSource([&](const Camera&, auto& items) { add(items); });
  auto failing = AddDrawSource([](const Camera&, auto&) { throw std::runtime_error("no map"); });
  auto screen = AddScreenSource(add);
  {
    ExpectError expected("no map");
    Frame();
  }
  EXPECT_THAT(notes.counts, ElementsAre(1, 1)) << "a camera and the screen; a failure stops no other source";
  source = failing = screen = nullptr;
  Frame();
  EXPECT_THAT(notes.counts, ElementsAre(0));
}

TEST_F(DrawerTest, APictureIsTakenAtOnceThoughNoCanvasShowsAnything) {
  const auto picture = TakePicture(1);
  Frame();
  EXPECT_THAT(notes.counts, ElementsAre(0, -1, 0)) << "the canvases below it, the picture, those above it";
}

TEST_F(DrawerTest, ListenersMayEndCameras) {
  Camera &first = Eye(1, 0), &second = Eye(2, 1);
  int after = 0;
  first.beforeDrawing.Add([&](Camera&) { second.object().SetActive(false); });
  first.afterDrawing.Add([&](Camera&) { ++after; });
  Frame();
  EXPECT_THAT(notes.backgrounds, ElementsAre(1));
  EXPECT_EQ(after, 1);
}

TEST(NullRenderer, CountsWhatItWouldDraw) {
  Engine engine;
  const auto renderer = MakeNullRenderer();
  SceneDrawer drawer(*renderer);
  Object::Create("eye").Add<Camera>();
  Object& thing = Object::Create("thing");
  thing.SetLocalPosition({0, 0, 5});
  auto& view = thing.Add<MeshView>(Square(), std::make_shared<Material>());
  engine.Step(1 / 30.f);
  EXPECT_TRUE(view.isVisible());
  EXPECT_EQ(renderer->lastFrame().items, 1u);
  EXPECT_EQ(renderer->lastFrame().triangles, 2u);
}

}  // namespace
