/*
 * Checks how a canvas gathers its graphics into draw items, when it makes a mesh anew and where
 * the vertices lie. Most tests put graphics on the canvas with Make, let time pass with Frame and
 * then read the items of the canvas's tree, because changes reach the meshes with the next frame.
 * Areas are given from the lower left corner of the parent, but mesh positions count from the
 * middle of the canvas, so several tests add 200 and 300 before they compare.
 */
#include "engine/canvas/image.h"
#include "engine/render/texture.h"
#include "tests/engine/canvas/canvas_test.h"
#include "tests/support/allocations.h"

using namespace engine;
using testing::ElementsAre;
using testing::FloatNear;
using testing::SizeIs;

namespace {

std::shared_ptr<Sprite> Picture(int width, int height) {
  return std::make_shared<Sprite>(std::make_shared<Texture>(width, height));
}

class DrawingTest : public CanvasTest {
 protected:
  const std::vector<DrawItem>& Items() { return canvas->tree().items(); }
  const Mesh& OnlyMesh() {
    EXPECT_THAT(Items(), SizeIs(1));
    return *Items().at(0).mesh;
  }
  static Area BoundsOf(const Mesh& mesh) { return {mesh.bounds.min, mesh.bounds.max}; }
};

TEST_F(DrawingTest, PlainColourTextAndSmallPicturesShareOneMesh) {
  Make("a", {{0, 0}, {10, 10}});
  Make<Image>("b", {{0, 0}, {10, 10}}).SetSprite(Picture(16, 16));
  Make<Text>("c", {{0, 0}, {100, 20}}).SetText("あいう");
  Frame();
  // One quad for the plain graphic, one for the picture and three for the letters make 5 quads of
  // 4 vertices.
  EXPECT_THAT(OnlyMesh().positions, SizeIs(4 * 5));

  Make<Image>("large", {{0, 0}, {10, 10}}).SetSprite(Picture(600, 16));
  // Has to be drawn after the large picture, so it cannot join the first mesh and becomes the
  // third item.
  Make("d", {{0, 0}, {10, 10}});
  Frame();
  EXPECT_THAT(Items(), SizeIs(3)) << "a large picture comes between";
}

TEST_F(DrawingTest, OnlyChangedGraphicsAreMadeAnew) {
  struct Counting : Graphic {
    void OnPopulateMesh(Geometry& geometry) override {
      ++made;
      Graphic::OnPopulateMesh(geometry);
    }
    int made = 0;
  };
  auto& a = Make<Counting>("a", {{0, 0}, {10, 10}});
  auto& b = Make<Counting>("b", {{20, 0}, {30, 10}});
  Frame(3);
  const std::uint32_t version = OnlyMesh().version;
  Frame(3);
  EXPECT_EQ(OnlyMesh().version, version);
  a.SetColour({1, 0, 0, 1});
  Frame();
  EXPECT_EQ(OnlyMesh().version, version + 1);
  b.rect().SetAnchoredPosition(glm::vec2(50, 0));
  Frame();
  // The move puts b at 50 to 60 from the left edge, so its right side is at -140 from the middle.
  // The mesh changes, but OnPopulateMesh is not called for b again; the second call for a came
  // from its new colour.
  EXPECT_EQ(BoundsOf(OnlyMesh()).max.x + 200, 60) << "moved, in the space of the canvas";
  EXPECT_THAT(std::vector({a.made, b.made}), ElementsAre(2, 1));
}

// While a canvas is hidden, its graphics may be destroyed and the window may get another size.
TEST_F(DrawingTest, AHiddenCanvasForgetsWhatIsGone) {
  Object& gone = Make("gone", {{0, 0}, {10, 10}}).object();
  Frame();
  root->SetActive(false);
  Destroy(gone);
  Frame();
  Screen::SetSize({600, 400});
  root->SetActive(true);
  Frame();
  EXPECT_THAT(Items(), SizeIs(0));
}

TEST_F(DrawingTest, AnIdleCanvasAllocatesNothing) {
  for (int i = 0; i < 50; ++i) Make<Text>("label", {{0, 0}, {100, 20}}).SetText("あいう");
  // The first frames build the meshes and may allocate, so they must be over before counting
  // starts.
  Frame(5);
  const std::size_t before = allocations;
  Frame(20);
  EXPECT_EQ(allocations, before);
}

TEST_F(DrawingTest, GroupsFadeAndHiddenGraphicsAreLeftOut) {
  Graphic& window = Make("window", {{0, 0}, {100, 100}});
  Graphic& child = Make("child", {{0, 0}, {10, 10}}, &window.object());
  auto& group = window.object().Add<CanvasGroup>();
  group.SetAlpha(.5f);
  child.SetAlpha(.5f);
  Frame();
  // The top byte of a packed colour is its alpha. The group's .5 gives the window 127.5, rounded
  // to 128; the child has .5 × .5 of 255, which is 63.75, rounded to 64. The child is drawn after
  // its parent, so its vertices come last.
  EXPECT_EQ(OnlyMesh().colours.front() >> 24, 128u);
  EXPECT_EQ(OnlyMesh().colours.back() >> 24, 64u);
  child.SetEnabled(false);
  Frame();
  EXPECT_THAT(OnlyMesh().positions, SizeIs(4));
  group.SetAlpha(0);
  Frame();
  EXPECT_THAT(Items(), SizeIs(0));
}

TEST_F(DrawingTest, OneThatAppearsAsAnotherGoesMovesNoThird) {
  const auto logo = Picture(600, 16);  // too large to share a texture with the paper
  std::vector<CanvasGroup*> labels;
  for (const float x : {0, 100, 200}) {
    Object& paper = Make("paper", {{x, 0}, {x + 10, 10}}).object();
    Make<Image>("logo", {{0, 0}, {10, 10}}, &paper).SetSprite(logo);
    labels.push_back(&paper.Add<CanvasGroup>());
  }
  const auto places = [&] {
    std::vector<float> places;
    for (const DrawItem& item : Items()) places.push_back(BoundsOf(*item.mesh).min.x + 200);
    return places;
  };
  labels[2]->SetAlpha(0);
  Frame();
  EXPECT_THAT(places(), ElementsAre(0, 0, 100, 100));
  // Both changes fall into one frame, so the number of items stays at four, two for each visible
  // label. The middle label moves up from the last two entries to the first two, yet must still
  // lie at 100.
  labels[0]->SetAlpha(0);
  labels[2]->SetAlpha(1);
  Frame();
  EXPECT_THAT(places(), ElementsAre(100, 100, 200, 200));
}

TEST_F(DrawingTest, ACrossFadeRunsInRealTimeOverTheOwnColour) {
  Graphic& graphic = Make("a", {{0, 0}, {10, 10}});
  graphic.SetColour({1, 0, 0, 1});
  engine.SetTimeScale(0);
  // With the time scale at zero the fade can advance by real time alone. One of its three frames
  // takes the alpha from 1 to 2/3, and the next three run past the end, where it has to be exactly
  // 0.
  graphic.CrossFadeAlpha(0, 3 * kFrame);
  Frame(1);
  EXPECT_THAT(graphic.renderAlpha(), FloatNear(2 / 3.f, .01f));
  EXPECT_EQ(graphic.colour(), Colour(1, 0, 0, 1));
  Frame(3);
  EXPECT_EQ(graphic.renderAlpha(), 0);
}

TEST_F(DrawingTest, AMaskCutsWhatLiesBelowIt) {
  Graphic& window = Make("window", {{100, 100}, {200, 200}});
  window.object().Add<Mask>();
  // Reaches from 150 to 250 on the canvas, as its area counts from the window's corner. The mask
  // ends at 200, so the right edge must be at 0 from the middle and not at 50.
  Make("half", {{50, 50}, {150, 60}}, &window.object()).SetColour({1, 0, 0, 1});
  Make("outside", {{150, 0}, {200, 50}}, &window.object());
  Frame();
  const Mesh& mesh = OnlyMesh();
  EXPECT_EQ(BoundsOf(mesh), (Area{{-100, -200}, {0, -100}})) << "the canvas's middle is 200, 300";
  float right = -1000;
  for (std::size_t i = 0; i < mesh.positions.size(); ++i) {
    if (mesh.colours[i] == 0xff0000ff) right = std::max(right, mesh.positions[i].x);
  }
  EXPECT_EQ(right, 0);
}

struct Shape {
  std::string what;
  Image::Type type;
  float fill;
  std::size_t vertices;
  Area bounds;  // the area that is drawn of an image of 100 × 50 units
};
void PrintTo(const Shape& s, std::ostream* out) { *out << s.what; }
class Images : public DrawingTest, public testing::WithParamInterface<Shape> {};

TEST_P(Images, AreShapedByTheirType) {
  auto& image = Make<Image>("a", {{0, 0}, {100, 50}});
  auto sprite = Picture(30, 30);
  sprite->border = {10, 10, 10, 10};
  image.SetSprite(sprite);
  image.SetType(GetParam().type);
  image.SetFillAmount(GetParam().fill);
  Frame();
  EXPECT_THAT(OnlyMesh().positions, SizeIs(GetParam().vertices));
  const Area bounds = BoundsOf(OnlyMesh());
  EXPECT_EQ((Area{bounds.min + glm::vec2(200, 300), bounds.max + glm::vec2(200, 300)}), GetParam().bounds);
}

// The border of 10 on each side divides the sliced picture into three by three quads, hence 9 × 4
// = 36 vertices. The filled one stays a single quad, cut to .25 × 100 = 25 units of width.
INSTANTIATE_TEST_SUITE_P(Types, Images,
                         testing::Values(Shape{"simple", Image::Type::Simple, 1, 4, {{0, 0}, {100, 50}}},
                                         Shape{"sliced", Image::Type::Sliced, 1, 36, {{0, 0}, {100, 50}}},
                                         Shape{"filled", Image::Type::Filled, .25f, 4, {{0, 0}, {25, 50}}}));

TEST_F(DrawingTest, ARadialFillCoversItsPart) {
  auto& image = Make<Image>("a", {{0, 0}, {100, 50}});
  image.SetType(Image::Type::Filled);
  image.SetFillWay(Image::FillWay::Radial);
  // The fill amount is an angle in a square, which is then stretched to the rectangle. The covered part of
  // the rectangle therefore differs a little from the amount.
  const std::pair<float, float> parts[] = {{.1f, .0908f}, {.25f, .25f}, {.5f, .5f}, {.8f, .7906f}, {1, 1}};
  // An amount of .1 is an angle of 36°. In a square with half sides of 1 it covers a triangle of
  // tan 36° / 2 = .363, which is .0908 of the whole area of 4. At whole quarters the amount and
  // the part agree.
  for (const auto& [amount, part] : parts) {
    image.SetFillAmount(amount);
    Frame();
    const Mesh& mesh = OnlyMesh();
    float covered = 0;
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
      const glm::vec2 a = mesh.positions[mesh.indices[i]], b = mesh.positions[mesh.indices[i + 1]],
                      c = mesh.positions[mesh.indices[i + 2]];
      covered += ((c.x - a.x) * (b.y - a.y) - (b.x - a.x) * (c.y - a.y)) / 2;  // clockwise is positive
    }
    EXPECT_THAT(covered, FloatNear(5000 * part, 1)) << amount;
  }
}

TEST_F(DrawingTest, NativeSizesFollowTheCanvas) {
  auto& image = Make<Image>("a", {{0, 0}, {1, 1}});
  image.SetSprite(Picture(30, 20));
  image.SetNativeSize();
  EXPECT_EQ(image.rect().size(), glm::vec2(30, 20));
  canvas->referencePixelsPerUnit = 50;
  image.SetNativeSize();
  EXPECT_EQ(image.rect().size(), glm::vec2(15, 10));
}

TEST_F(DrawingTest, EachCharacterHasAQuadThatAModifierFinds) {
  struct Spread : Component, GeometryModifier {
    void Modify(Geometry& geometry) override {
      quads = geometry.vertices.size() / 4;
      // The opening tag takes quads 0 to 2, so the first letter is quad 3 and starts at vertex 12.
      // The shift carries it far beyond the text's area, which ends at 100 from the middle.
      for (int i = 0; i < 4; ++i) geometry.vertices[4 * 3 + i].position.x += 1000;
    }
    std::size_t quads = 0;
  };
  auto& text = Make<Text>("a", {{0, 0}, {300, 20}});
  auto& spread = text.object().Add<Spread>();
  text.SetText("<b>あ</b>\nい");
  Frame();
  // Tags and line breaks keep their quads: 3 for the opening tag, 1 letter, 4 for the closing tag,
  // 1 break and 1 letter.
  EXPECT_EQ(spread.quads, 10u);
  EXPECT_GT(OnlyMesh().bounds.max.x, 700) << "the fourth is the first letter";
}

TEST_F(DrawingTest, TextStandsOnWholePixels) {
  // The fractions keep the corners off the pixel grid, so the letters meet it only if the text
  // aligns them itself. At a factor of 1.5 whole units are no longer whole pixels, so the check
  // converts positions to pixels first.
  auto& text = Make<Text>("a", {{10.3f, 20.4f}, {110.3f, 60.4f}});
  text.SetText("あ");
  for (float factor : {1.f, 1.5f}) {
    canvas->SetScaleFactor(factor);
    Frame();
    for (const glm::vec3& local : OnlyMesh().positions) {
      const glm::vec3 pixel = root->TransformPoint(local);
      EXPECT_THAT(pixel.x, FloatNear(std::round(pixel.x), .01f));
      EXPECT_THAT(pixel.y, FloatNear(std::round(pixel.y), .01f));
    }
  }
}

TEST_F(DrawingTest, AManyPageTextOutgrowsTheAtlasUnharmed) {
  Font::Use(std::make_shared<BoxFont>());
  auto& text = Make<Text>("a", {{0, 0}, {400, 600}});
  std::string many;
  text.SetText("あ");
  Frame();
  const int generation = Atlas::Current().generation();
  for (int size = 20; size < 300; ++size) {
    text.SetFontSize(size);
    Frame();
  }
  EXPECT_GT(Atlas::Current().generation(), generation);
  const Mesh& mesh = OnlyMesh();
  // Mesh and material must change to the new atlas together, as old coordinates on a new texture
  // would show other glyphs.
  EXPECT_EQ(std::get<std::shared_ptr<Texture>>(*Items()[0].material->values.Find(ValueId("_MainTex"))),
            Atlas::Current().texture());
  for (const glm::vec2& uv : mesh.uvs) EXPECT_TRUE(uv.x >= 0 && uv.x <= 1 && uv.y >= 0 && uv.y <= 1);
}

TEST_F(DrawingTest, AFailingGraphicDoesNotStopTheOthers) {
  struct Broken : Graphic {
    void OnPopulateMesh(Geometry&) override { throw std::runtime_error("no shape"); }
  };
  Make<Broken>("broken", {{0, 0}, {10, 10}});
  Make("a", {{0, 0}, {10, 10}});
  const ExpectError expected("no shape");
  Frame(2);
  EXPECT_THAT(OnlyMesh().positions, SizeIs(4));
}

}  // namespace
