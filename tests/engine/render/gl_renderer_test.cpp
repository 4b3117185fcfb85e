/*
 * Draws small scenes into an invisible window of 32 by 32 pixels and checks single pixels by a
 * short colour name. Most tests build squares and materials with the fixture's helpers, pass them
 * to the renderer as draw items of a view, and read the result back from the screen or a texture.
 * One test goes through a scene drawer and real objects instead, so that a step of the engine does
 * the drawing. The tests of the window itself change environment variables to choose the video
 * driver, and these must be set before a window is made.
 */
#include <SDL_keyboard.h>
#include <epoxy/gl.h>
#include <gmock/gmock.h>

#include <cstdlib>
#include <optional>

#include "engine/render/drawable.h"
#include "engine/render/particle_system.h"
#include "engine/render/ribbon.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/screen.h"
#include "engine/render/texture.h"
#include "tests/engine/render/offscreen.h"
#include "tests/support/log_guard.h"

using namespace engine;

namespace {

constexpr int kSize = 32;
const glm::vec4 kRed(1, 0, 0, 1), kGreen(0, 1, 0, 1), kBlue(0, 0, 1, 1);

std::string Name(const std::uint8_t* p) {
  // The limits leave room for rounding: 128 becomes h, while 250 still counts as full.
  const auto c = [](int v) { return v > 240 ? '1' : v < 15 ? '0' : 'h'; };  // h: about half brightness
  return {c(p[0]), c(p[1]), c(p[2])};
}

// Draws with OpenGL ES 3.0 and checks the pixels. View coordinates are -1 to 1.
class GlRendererTest : public testing::Test, protected Offscreen {
 protected:
  // The base Offscreen is built before the member engine and destroyed after it, so the window and
  // renderer are there for the engine's whole life.
  GlRendererTest() : Offscreen({kSize, kSize}) { Screen::SetSize({kSize, kSize}); }

  static std::shared_ptr<Mesh> Square(float left = -1, float bottom = -1, float right = 1, float top = 1) {
    auto mesh = std::make_shared<Mesh>();
    mesh->positions = {{left, bottom, 0}, {left, top, 0}, {right, top, 0}, {right, bottom, 0}};
    mesh->uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    // Both triangles go clockwise as the viewer sees them, which makes them front faces.
    mesh->indices = {0, 1, 2, 0, 2, 3};
    mesh->RecomputeBounds();
    return mesh;
  }
  static std::shared_ptr<Material> Coloured(const glm::vec4& colour, int queue = 2000) {
    auto material = std::make_shared<Material>();
    material->values.Set(ValueId("_Color"), colour);
    material->queue = queue;
    return material;
  }
  static DrawItem Item(std::shared_ptr<const Mesh> mesh, std::shared_ptr<const Material> material,
                       float z = 0) {
    DrawItem item;
    item.mesh = std::move(mesh);
    item.material = std::move(material);
    // Column 3 of the matrix is the shift, so this moves the item in depth only.
    item.place[3].z = z;
    return item;
  }
  static View Cleared(Target target = {}) {
    View view;
    view.clear = Clear::Colour;
    view.target = std::move(target);
    return view;
  }

  // Returns the colour at a place of the view, with a 0, 1 or h for each channel.
  std::string At(float x, float y, const Target& target = {}) {
    // An empty target reads the screen.
    const auto picture = renderer->Read(target);
    const int column = static_cast<int>((x + 1) / 2 * picture->width);
    // Rows count from the top, so y is turned over: y = .5 gives (1 - .5) / 2 * 32 = row 8. A
    // place must stay below x = 1 and above y = -1, or it would fall outside the picture.
    const int row = static_cast<int>((1 - y) / 2 * picture->height);
    return Name(&picture->pixels[(row * picture->width + column) * 4]);
  }

  Engine engine;
};

TEST_F(GlRendererTest, QueueThenOrderThenDepthDecide) {
  struct Case {
    const char* what;
    DrawItem a, b;
    const char* seen;
  };
  const auto ordered = [](DrawItem item, int order) {
    item.order = order;
    return item;
  };
  auto clear = Coloured({0, 0, 1, .5f}, 3000);
  // A smaller z is nearer. Half transparent blue over red leaves half of each, h0h; behind nearer
  // red it doesn't show at all.
  const Case cases[] = {
      {"nearer", Item(Square(), Coloured(kRed), -.5f), Item(Square(), Coloured(kBlue), .5f), "100"},
      {"equally near: later queue", Item(Square(), Coloured(kRed, 2100)), Item(Square(), Coloured(kBlue)),
       "100"},
      {"equally near: higher order", ordered(Item(Square(), Coloured(kRed)), 1),
       ordered(Item(Square(), Coloured(kBlue)), -1), "100"},
      {"blended over solid", Item(Square(), clear, -.5f), Item(Square(), Coloured(kRed), .5f), "h0h"},
      {"blended behind solid", Item(Square(), clear, .5f), Item(Square(), Coloured(kRed), -.5f), "100"},
  };
  for (const Case& c : cases) {
    renderer->Draw(Cleared(), std::vector{c.a, c.b});
    EXPECT_EQ(At(0, 0), c.seen) << c.what;
    // The result must not depend on the order in which the caller lists the items.
    renderer->Draw(Cleared(), std::vector{c.b, c.a});
    EXPECT_EQ(At(0, 0), c.seen) << c.what << ", the other way round";
  }
}

TEST_F(GlRendererTest, ManyItemsOfDifferentLookShareADraw) {
  const auto material = std::make_shared<Material>();
  Values red, green;
  red.Set(ValueId("_Color"), kRed);
  green.Set(ValueId("_Color"), kGreen);
  std::vector<DrawItem> items;
  for (int i = 0; i < 16; ++i) {
    DrawItem& item = items.emplace_back(Item(Square(0, 0, .5f, .5f), material));
    // The squares fill a grid of four by four, as i / 4 drops the remainder. Item 6 goes to (0,
    // -.5), and its middle is checked at (.25, -.25).
    item.place[3] = {i % 4 * .5f - 1, i / 4 * .5f - 1, 0, 1};
    // The item keeps only a pointer, so the values must live until the draw is over.
    item.own = i % 2 == 0 ? &red : &green;
  }
  renderer->Draw(Cleared(), items);
  for (int i = 0; i < 16; ++i)
    EXPECT_EQ(At(i % 4 * .5f - .75f, i / 4 * .5f - .75f), i % 2 == 0 ? "100" : "010") << i;
  // The frame must end before its counts can be read from lastFrame.
  renderer->EndFrame();
  // One draw for 16 squares shows that different values and places don't split it, as long as mesh
  // and material agree in kind.
  EXPECT_EQ(renderer->lastFrame().draws, 1u);
  EXPECT_EQ(renderer->lastFrame().triangles, 32u);
}

TEST_F(GlRendererTest, OnlyFrontFacesShow) {
  auto mesh = Square();
  // The first triangle becomes 0, 2, 1 and so runs anticlockwise; the second one, at the lower
  // right, stays as it was.
  std::swap(mesh->indices[1], mesh->indices[2]);  // the upper left half faces away
  renderer->Draw(Cleared(), std::vector{Item(mesh, Coloured(kRed))});
  EXPECT_EQ(At(-.5f, .5f), "000");
  EXPECT_EQ(At(.5f, -.5f), "100");
}

TEST_F(GlRendererTest, ALargeMeshLooksLikeASmallOneAndGivesItsMemoryBack) {
  auto mesh = std::make_shared<Mesh>();
  for (int i = 0; i < 1000; ++i) {
    const auto part = Square(-1 + i * .002f, -1, -.998f + i * .002f, 1);
    for (const std::uint32_t index : part->indices)
      mesh->indices.push_back(index + static_cast<std::uint32_t>(mesh->positions.size()));
    mesh->positions.insert(mesh->positions.end(), part->positions.begin(), part->positions.end());
    // Red is in the lowest byte, so the first 500 strips, from x = -1 to 0, are red and the others
    // green.
    mesh->colours.insert(mesh->colours.end(), 4, i < 500 ? 0xff0000ffu : 0xff00ff00u);
  }
  mesh->RecomputeBounds();
  // Lets the mesh drop its arrays once they have been handed over. The second frame has to draw
  // without them.
  mesh->Release();
  const auto material = std::make_shared<Material>();
  for (int frame = 0; frame < 2; ++frame) {
    DrawItem half = Item(mesh, material);
    // Halves the height, so the strips end at y = .5 and nothing is seen at .75.
    half.place[1].y = .5f;
    renderer->Draw(Cleared(), std::vector{half});
    EXPECT_EQ(At(-.5f, 0), "100");
    EXPECT_EQ(At(.5f, 0), "010");
    EXPECT_EQ(At(.5f, .75f), "000");
    EXPECT_TRUE(mesh->positions.empty());
  }
  DrawItem some = Item(mesh, material);
  // Six indices make one strip, so this begins at strip 750, where x = -1 + 750 * .002 = .5.
  some.firstIndex = 750 * 6;
  some.indexCount = 250 * 6;
  renderer->Draw(Cleared(), std::vector{some});
  EXPECT_EQ(At(.25f, 0), "000");
  EXPECT_EQ(At(.75f, 0), "010");
}

TEST_F(GlRendererTest, PicturesStandUprightAndFollowTheirChanges) {
  auto texture = std::make_shared<Texture>(1, 2);
  texture->filter = Filter::Point;
  texture->pixels = {255, 0, 0, 255, 0, 0, 255, 255};  // a red pixel over a blue one
  auto material = std::make_shared<Material>();
  material->values.Set(ValueId("_MainTex"), texture);
  const std::vector items{Item(Square(), material)};
  renderer->Draw(Cleared(), items);
  EXPECT_EQ(At(0, .5f) + At(0, -.5f), "100001");
  texture->pixels = {0, 255, 0, 255, 0, 255, 0, 255};
  // The rows run from 1 up to but not including 2, so only the lower pixel is taken over and the
  // upper one stays red.
  texture->Changed(1, 2);
  renderer->Draw(Cleared(), items);
  EXPECT_EQ(At(0, .5f) + At(0, -.5f), "100010") << "only the rows that were said to have changed";
  texture->Changed();
  renderer->Draw(Cleared(), items);
  EXPECT_EQ(At(0, .5f) + At(0, -.5f), "010010");

  auto glyph = std::make_shared<Texture>(1, 1, PixelFormat::R8);
  // 128 of 255 is an alpha of about a half, and red blended with the black background gives h00.
  glyph->pixels = {128};
  auto text = Coloured(kRed, 3000);
  text->values.Set(ValueId("_MainTex"), glyph);
  renderer->Draw(Cleared(), std::vector{Item(Square(), text)});
  EXPECT_EQ(At(0, 0), "h00") << "one channel is alpha";
}

TEST_F(GlRendererTest, TwoNewPicturesOfOneDrawDontTakeEachOthersPlace) {
  Shader both;
  both.vertex = "void main() { Project(position); }";
  both.fragment =
      "uniform sampler2D _MainTex; uniform sampler2D _Other;"
      "void main() { pixel = vec4(texture(_MainTex, vec2(.5)).r, texture(_Other, vec2(.5)).gb, 1.0); }";
  renderer->AddShader("Both", both);
  auto material = std::make_shared<Material>();
  material->shader = "Both";
  for (const auto& [name, red] : {std::pair("_MainTex", 255), {"_Other", 0}}) {
    auto texture = std::make_shared<Texture>(1, 1);
    texture->pixels = {std::uint8_t(red), 0, std::uint8_t(255 - red), 255};
    material->values.Set(ValueId(name), texture);
  }
  renderer->Draw(Cleared(), std::vector{Item(Square(), material)});
  EXPECT_EQ(At(0, 0), "101");
}

TEST_F(GlRendererTest, TargetsCanShareTheirDepth) {
  const auto depth = Texture::Drawn(16, 16, PixelFormat::Depth24);
  const Target first{Texture::Drawn(16, 16, PixelFormat::Rgba8), depth};
  const Target second{Texture::Drawn(16, 16, PixelFormat::Rgba8), depth};
  renderer->Draw(Cleared(first), std::vector{Item(Square(-1, -1, 0, 1), Coloured(kRed))});
  // This view asks for no clearing, so the depth that the first draw left is still there. Blue at
  // .5 lies behind the red half at 0 and shows only on the right.
  View over;
  over.target = second;
  renderer->Draw(over, std::vector{Item(Square(), Coloured(kBlue), .5f)});
  EXPECT_EQ(At(-.5f, 0, first) + At(.5f, 0, first), "100000");
  EXPECT_EQ(At(-.5f, 0, second) + At(.5f, 0, second), "000001") << "hidden by what the first one drew";
}

TEST_F(GlRendererTest, CommandsCopyAndDrawThroughAMaterial) {
  Shader swap;
  swap.vertex = "out vec2 at; void main() { at = uv; Project(position); }";
  swap.fragment =
      "uniform sampler2D _MainTex; uniform float _ratio; in vec2 at;"
      "void main() { pixel = vec4(texture(_MainTex, at).bgr * _ratio, 1.0); }";
  swap.depth = false;
  renderer->AddShader("Swap", swap);
  auto through = std::make_shared<Material>();
  through->shader = "Swap";
  through->values.Set(ValueId("_ratio"), 1.f);

  const auto kept = Texture::Drawn(kSize, kSize, PixelFormat::Rgba8);
  const std::vector lower{Item(Square(-1, -1, 1, 0), Coloured(kRed))};
  renderer->Draw(Cleared(), lower);
  // A command names its source, target and material. A null source or an empty target is the
  // screen, and without a material the picture is copied as it is.
  renderer->Run({{nullptr, {kept, nullptr}, nullptr}});
  EXPECT_EQ(At(0, .5f, {kept, nullptr}) + At(0, -.5f, {kept, nullptr}), "000100") << "the screen, copied";
  renderer->Draw(Cleared(), {});
  renderer->Run({{kept, {}, through}});
  EXPECT_EQ(At(0, .5f) + At(0, -.5f), "000001");
  // The blue lower half is read and written in the same command, and the second swap turns it red
  // again.
  renderer->Run({{nullptr, {}, through}});
  EXPECT_EQ(At(0, -.5f), "100") << "the screen onto itself";
  renderer->Run({{kept, {Texture::Drawn(8, 8, PixelFormat::R8), nullptr}, nullptr}, {kept, {}, nullptr}});
  EXPECT_EQ(At(0, -.5f), "100");
}

TEST_F(GlRendererTest, AShaderWithAMistakeSaysSo) {
  Shader wrong;
  wrong.vertex = "void main() { Project(position); }";
  wrong.fragment = "void main() { pixel = vec4(nothing); }";
  try {
    renderer->AddShader("Wrong", wrong);
    FAIL();
  } catch (const std::runtime_error& error) {
    EXPECT_THAT(error.what(), testing::HasSubstr("Wrong"));
    // The message must name both the shader and the unknown word in it, so that the mistake can be
    // found.
    EXPECT_THAT(error.what(), testing::HasSubstr("nothing"));
  }
  auto material = Coloured(kGreen);
  material->shader = "Missing";
  ExpectError expected("there is no shader Missing");
  // Two draws with the same missing shader must log one error only, or each frame would repeat it.
  // The item still shows in its own colour.
  for (int i = 0; i < 2; ++i) renderer->Draw(Cleared(), std::vector{Item(Square(), material)});
  EXPECT_EQ(At(0, 0), "010");
  EXPECT_EQ(expected.seen, 1);
}

TEST_F(GlRendererTest, LightFallsByLayerAndFogByDistance) {
  auto lit = Coloured(glm::vec4(1));
  lit->shader = "Lit";
  auto mesh = Square();
  mesh->normals.assign(4, {0, 0, -1});
  View view = Cleared();
  view.lighting.ambient = {0, 0, 0};
  // The mask 1 << 3 lets this red light reach layer 3 only. It shines along +z onto a face whose
  // normal is -z.
  view.lighting.sources[0] = {{0, 0, 1}, {1, 0, 0}, 1 << 3};
  // This one reaches all layers but shines along -z, at the back of the face, so its green must
  // never show.
  view.lighting.sources[1] = {{0, 0, -1}, {0, 1, 0}, ~0u};  // light from behind
  DrawItem item = Item(mesh, lit);
  renderer->Draw(view, std::vector{item});
  EXPECT_EQ(At(0, 0), "000");
  item.layer = 3;
  renderer->Draw(view, std::vector{item});
  EXPECT_EQ(At(0, 0), "100");

  view.lighting.fogColour = {0, 0, 1};
  // Fog begins at .5 and is full at .6: red at .1 stays red, and red at .9 turns wholly into the
  // blue of the fog.
  view.lighting.fogStart = .5f;
  view.lighting.fogEnd = .6f;
  const std::vector near{Item(Square(-.1f, -.1f, .1f, .1f), Coloured(kRed), .1f)};
  renderer->Draw(view, near);
  EXPECT_EQ(At(0, 0), "100");
  renderer->Draw(view, std::vector{Item(Square(), Coloured(kRed), .9f)});
  EXPECT_EQ(At(0, 0), "001");
}

TEST_F(GlRendererTest, ThingsThatFaceTheCameraDo) {
  SceneDrawer drawer(*renderer);
  Object& eye = Object::Create("eye");
  eye.SetLocalPosition({10, 0, 0});
  // The line runs along y, and the camera looks along -x, so the width must spread along z to be
  // seen. A ribbon that faced another way would be thin or invisible.
  eye.SetLocalRotation(glm::quat(glm::vec3(0, glm::radians(-90.f), 0)));  // the camera looks west
  eye.Add<Camera>();
  Object& thing = Object::Create("thing");

  auto& line = thing.Add<LineView>();
  line.points = {{0, -4, 0}, {0, 4, 0}};
  line.startColour = line.endColour = kRed;
  line.startWidth = line.endWidth = 4;
  engine.Step(.01f);
  EXPECT_EQ(At(0, 0) + At(.8f, 0), "100000");
  // Otherwise the red line would still be in the picture of the particle.
  line.SetEnabled(false);

  auto& particles = thing.Add<ParticleSystem>();
  // One particle at once and none later, so a single green square stands in the middle and leaves
  // the corner empty.
  particles.burst = 1;
  particles.rate = 0;
  particles.startSize = 8;
  particles.startColour = kGreen;
  particles.Play();
  engine.Step(.001f);
  EXPECT_EQ(At(0, 0) + At(.95f, .95f), "010000");
  particles.StopAndClear();
}

TEST_F(GlRendererTest, PicturesMayOutliveTheRenderer) {
  auto texture = std::make_shared<Texture>(1, 1);
  texture->pixels = {255, 0, 0, 255};
  auto material = std::make_shared<Material>();
  material->values.Set(ValueId("_MainTex"), texture);
  const auto square = Square();
  for (int i = 0; i < 2; ++i) {
    // The old renderer must go first. Assigning the new one directly would make it while the old
    // one still exists.
    renderer = nullptr;
    renderer = MakeGlRenderer();
    renderer->Draw(Cleared(), std::vector{Item(square, material)});
    EXPECT_EQ(At(0, 0), "100");
  }
  // The texture, material and mesh are destroyed after this line, when no renderer is left to take
  // back what they hold.
  renderer = nullptr;
}

// Sets or removes an environment variable until the end of the scope.
class Variable {
 public:
  Variable(const char* name, const char* value) : name_(name) {
    // The old value is copied into a string, because the pointer from getenv may no longer hold
    // after setenv.
    if (const char* before = std::getenv(name)) before_ = before;
    Set(value);
  }
  // A variable that wasn't set before is removed again rather than left empty.
  ~Variable() { Set(before_ ? before_->c_str() : nullptr); }
  // A copy would put the old value back a second time, at the end of its own scope.
  Variable(const Variable&) = delete;
  Variable& operator=(const Variable&) = delete;

 private:
  void Set(const char* value) {
    if (value != nullptr) {
      setenv(name_, value, 1);
    } else {
      unsetenv(name_);
    }
  }

  // Only the pointer is kept, so the name must outlive this object; the tests pass literals.
  const char* name_;
  std::optional<std::string> before_;
};

TEST(Window, SaysWhenThereIsNoDisplay) {
  const Variable display("DISPLAY", nullptr), wayland("WAYLAND_DISPLAY", nullptr),
      sockets("XDG_RUNTIME_DIR", nullptr);
  // Without a given driver, SDL would choose one that draws invisibly.
  for (const char* driver : {"x11", static_cast<const char*>(nullptr)}) {
    const Variable chosen("SDL_VIDEODRIVER", driver);
    try {
      // The constructor should throw, so the next line is reached only if a window was made after
      // all.
      Window window("test", glm::ivec2(kSize));
      ADD_FAILURE() << (driver != nullptr ? driver : "any driver");
    } catch (const NoDisplay& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr("xvfb-run"));
    }
  }
}

// An active input method would take the keys with which the player walks.
TEST(Window, BeginsWithoutAnInputMethod) {
  // Comes before the window, as SDL reads the variable when its video part starts.
  const Variable chosen("SDL_VIDEODRIVER", "offscreen");
  const Window window("test", glm::ivec2(kSize));
  EXPECT_FALSE(SDL_IsTextInputActive());
}

TEST(Window, OnlyAGraphicsCardTakesSeveralSamplesAPixel) {
  const Variable chosen("SDL_VIDEODRIVER", "offscreen");
  const Window window("test", glm::ivec2(kSize));
  GLint samples = 0;
  // Needs the current OpenGL context that the window has made.
  glGetIntegerv(GL_SAMPLES, &samples);
  EXPECT_EQ(samples > 1, !IsSoftwareDriver());
}

TEST(Window, SaysWhenOpenGlIsMissing) {
  // SDL's dummy driver offers no OpenGL, so the window fails for want of graphics rather than of a
  // display, and the error has another type.
  const Variable chosen("SDL_VIDEODRIVER", "dummy");
  try {
    Window window("test", glm::ivec2(kSize));
    ADD_FAILURE();
  } catch (const NoGraphics& error) {
    EXPECT_THAT(error.what(), testing::StartsWith("This machine can't draw with OpenGL ES 3.0"));
  }
}

}  // namespace
