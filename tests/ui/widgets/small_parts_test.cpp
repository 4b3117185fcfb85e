#include "engine/render/texture.h"
#include "tests/engine/canvas/canvas_test.h"
#include "ui/theme/button_transition.h"
#include "ui/theme/canvas_raycast_shape.h"
#include "ui/widgets/gradation_image.h"
#include "ui/widgets/line_renderer_color_changer.h"
#include "ui/widgets/scaling_trail.h"
#include "ui/widgets/scroll_point.h"
#include "ui/widgets/switch.h"
#include "ui/widgets/text_clip.h"

using namespace ui;
using namespace engine;
using testing::ElementsAre;

namespace {

using SmallParts = CanvasTest;

TEST_F(SmallParts, ASwitcherStepsThroughItsObjects) {
  auto& switcher = root->Add<ObjectSwitcher>();
  for (int i = 0; i < 3; ++i) switcher.m_Targets.emplace_back(Object::Create("page", root.get()));
  std::vector<int> told;
  switcher.onValueChanged.Add([&](int index) { told.push_back(index); });
  switcher.Prev();
  switcher.Next();
  switcher.m_Loop = false;
  switcher.Prev();
  switcher.Next();
  EXPECT_THAT(told, ElementsAre(2, 0, 1));
  EXPECT_TRUE(switcher.m_Targets[1]->activeSelf());
  EXPECT_FALSE(switcher.m_Targets[0]->activeSelf());
}

TEST_F(SmallParts, ClippedTextFits) {
  Text& label = Make<Text>("label", {{0, 0}, {100, 30}});
  label.SetFontSize(20);  // room for five characters
  struct {
    const char *text, *clipped;
  } const cases[] = {{"abcde", "abcde"}, {"abcdef", "abcd…"}, {"さくらもちだ", "さくらも…"}, {"", ""}};
  for (const auto& c : cases) EXPECT_EQ(ClipString(label, c.text), c.clipped);
  EXPECT_EQ(ClipString(label, "abcdef", "12345"), "abcdef") << "no room beside the tail";
}

TEST_F(SmallParts, GradationsRunFromStopToStop) {
  auto sprite = std::make_shared<Sprite>(std::make_shared<Texture>(30, 30));
  sprite->border = {10, 0, 10, 0};
  auto& image = Make<GradationImage>("image", {{0, 0}, {120, 30}});
  image.SetSprite(sprite);
  image.SetType(Image::Type::Sliced);
  const Colour red(1, 0, 0, 1), blue(0, 0, 1, 1);
  image.SetGradations({{0, red}, {.5f, blue}, {1, red}});
  Geometry geometry;
  image.OnPopulateMesh(geometry);
  struct Piece {
    float from, to;
    std::uint32_t left, right;
    bool operator==(const Piece&) const = default;
  };
  std::vector<Piece> pieces;
  for (std::size_t i = 0; i < geometry.vertices.size(); i += 4) {
    const Vertex &low = geometry.vertices[i], &high = geometry.vertices[i + 2];
    pieces.push_back({low.position.x, high.position.x, low.colour, high.colour});
  }
  const auto r = PackColour(red), b = PackColour(blue);
  EXPECT_THAT(pieces, ElementsAre(Piece{0, 10, r, r}, Piece{10, 60, r, b}, Piece{60, 110, b, r},
                                  Piece{110, 120, r, r}));
  EXPECT_FLOAT_EQ(geometry.vertices[6].uv.x, .5f) << "the picture isn't moved";
}

TEST_F(SmallParts, ARoundButtonLeavesItsCorners) {
  Button& button = Make("button", {{0, 0}, {100, 100}}).object().Add<Button>();
  button.object().Get<Rect>()->SetPivot({.5f, .5f});
  button.object().Get<Rect>()->SetAnchoredPosition(glm::vec2(50, 50));
  button.object().Add<theme::CanvasRaycastShape>();
  int clicks = 0;
  button.onClick.Add([&] { ++clicks; });
  Frame();
  Tap({8, 8});
  EXPECT_EQ(clicks, 0);
  Tap({50, 95});
  EXPECT_EQ(clicks, 1);
}

TEST_F(SmallParts, ImagesFollowTheirControl) {
  Graphic& area = Make("area", {{0, 0}, {100, 100}});
  Graphic& picture = Make("picture", {{0, 0}, {100, 100}}, &area.object());
  picture.object().Add<theme::ButtonTransition>();
  auto& button = area.object().Add<theme::MultiImage<Button>>();
  int clicks = 0;
  button.onClick.Add([&] { ++clicks; });
  Press({50, 50});
  Frame(10);
  EXPECT_EQ(picture.tint(), button.colours().pressed);
  Release({50, 50});
  EXPECT_EQ(clicks, 1) << "the picture takes no touches";
}

TEST_F(SmallParts, AScrollPointMayGoRound) {
  Graphic& track = Make("track", {{0, 0}, {100, 20}});
  auto& point = track.object().Add<ScrollPoint>();
  point.handle = Make<GraphicCast>("handle", {{0, 0}, {0, 0}}, &track.object()).rect();
  point.handle->Fill();
  point.m_HandleRect = Make("marker", {{0, 0}, {10, 0}}, &point.handle->object()).rect();
  point.SetSize(.2f);
  point.SetSilently(1);
  Frame();
  EXPECT_EQ(point.m_HandleRect->object().position().x, 100);
  point.m_Clamp = false;
  Press({90, 10});
  Press({98, 10});
  EXPECT_NEAR(point.value(), .1f, 1e-4f);
  Release({98, 10});
}

TEST_F(SmallParts, ALineRunsThroughItsColours) {
  const Colour red(1, 0, 0, 1), blue(0, 0, 1, 1), green(0, 1, 0, 1);
  Object& object = Object::Create("line");
  auto& line = object.Add<LineView>();
  auto& changer = object.Add<LineRendererColorChanger>();
  changer.m_Colors = {red};
  engine.Step(.5f);
  EXPECT_EQ(line.startColour, Colour(1)) << "a single colour is no round";
  changer.m_Colors = {red, blue, green};
  const std::pair<float, Colour> steps[] = {
      {.5f, (red + blue) / 2.f}, {.5f, blue}, {.75f, glm::mix(blue, green, .75f)}, {1.25f, red}};
  for (const auto& [seconds, colour] : steps) {
    engine.Step(seconds);
    EXPECT_LT(glm::distance(line.startColour, colour), .01f);
    EXPECT_EQ(line.endColour, line.startColour);
  }
}

TEST_F(SmallParts, TrailsGrowWithTheirObject) {
  auto& trail = root->Add<Trail>();
  trail.widthMultiplier = 3;
  root->Add<ScalingTrail>().m_Target = Object::Create("target");
  root->Get<ScalingTrail>()->m_Target->SetLocalScale(glm::vec3(2));
  Frame();
  EXPECT_EQ(trail.widthMultiplier, 6);
}

}  // namespace
