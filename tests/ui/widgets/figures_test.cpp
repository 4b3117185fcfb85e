/*
 * Checks graphics that work on their own geometry: numbers put together from digit sprites,
 * numbers standing in the scene, spaced letters and groups that dim other graphics. Most tests
 * read vertices or colours directly and compare them with values worked out by hand. That is why
 * the sprites have simple sizes and the camera a field of view of 90 degrees.
 */
#include "engine/render/camera.h"
#include "engine/render/texture.h"
#include "engine/scene/catalogue.h"
#include "engine/scene/maths.h"
#include "tests/engine/canvas/canvas_test.h"
#include "ui/widgets/graphics_group.h"
#include "ui/widgets/letter_spacing.h"
#include "ui/widgets/numbers_image.h"
#include "ui/widgets/numbers_mesh.h"

using namespace ui;
using namespace engine;
using testing::ElementsAre;

namespace {

using Figures = CanvasTest;

// All digits are ten units wide, and ten units higher than their value. Signs are four units wide.
TEST_F(Figures, NumbersAreMadeOfTheirDigits) {
  const auto texture = std::make_shared<Texture>(128, 32);
  const auto part = [&](float x, glm::vec2 size) {
    auto sprite = std::make_shared<Sprite>(texture);
    sprite->rect = {x, 0, size};
    return sprite;
  };
  auto& number = Make<NumbersImage>("number", {{0, 0}, {100, 40}});
  theme::Numerals numerals;
  // Digit i begins at x = 10 * i in the texture, which lets a quad's texture coordinate tell which
  // digit it shows.
  for (int i = 0; i < 10; ++i) numerals.digits[i] = part(i * 10, {10, 10 + i});
  // Both signs share one picture, so a plus is read back as '-' too.
  numerals.plus = numerals.minus = part(100, {4, 10});
  number.SetNumberSprites(numerals);
  number.m_Anchor = TextAnchor::LowerRight;
  number.m_Space = 1;

  // Reads the number back from its quads, which come from right to left, and checks on the way
  // that they join up.
  const auto shown = [&] {
    Geometry geometry;
    number.OnPopulateMesh(geometry);
    std::string text;
    float right = 100;
    for (std::size_t i = 0; i < geometry.vertices.size(); i += 4) {
      // The right edge of this quad must lie one unit, m_Space, left of the quad before it; the
      // first one touches the edge of the rect at 100.
      EXPECT_EQ(geometry.vertices[i + 2].position.x, right);
      right = geometry.vertices[i].position.x - 1;
      // The texture is 128 wide: a 7 starts at 70, and 70 / 128 * 12.8 = 7. The sign at 100 gives
      // 10.
      const int place = std::lround(geometry.vertices[i].uv.x * 12.8f);
      text.insert(text.begin(), place == 10 ? '-' : static_cast<char>('0' + place));
    }
    // The last step took off a space that no further quad uses. For "-7", right ends at 84, and
    // 100 - 84 - 1 = 15 is 10 + 1 + 4.
    EXPECT_EQ(number.CalculateDisplaySize().x, 100 - right - 1);
    return text;
  };
  struct {
    int value, digits;
    bool zeros;
    // Too many digits lose their front ones, too few are filled with zeros if asked, and zero has
    // no sign.
    const char* text;
  } const cases[] = {{7, 3, true, "-007"},  {7, 3, false, "-7"}, {12345, 3, false, "-345"},
                     {-5, 10, false, "-5"}, {0, 4, false, "0"},  {0, 2, true, "00"}};
  for (const auto& c : cases) {
    number.SetValue(c.value);
    number.SetDigit(c.digits, c.zeros);
    EXPECT_EQ(shown(), c.text) << c.value;
  }
}

struct SeenNumber : NumbersMesh {
  // Returns where the camera sees the number's upper left corner: its distance from the middle of the
  // picture, as a share of the picture's size.
  glm::vec2 CornerFor(const Camera& camera) {
    std::vector<DrawItem> items;
    // at(0) below throws if the number adds nothing to draw, so the test fails with an error
    // instead of reading past the end.
    AddItems(camera, items);
    const glm::mat4 toPicture = camera.projection() * camera.viewMatrix() * items.at(0).place;
    const glm::vec4 at =
        toPicture * glm::vec4(items[0].mesh->bounds.min.x, items[0].mesh->bounds.max.y, 0, 1);
    // Dividing by w gives a range from -1 to 1, two units across, hence the half.
    return glm::vec2(at) / at.w / 2.f;
  }
};

// The digit's picture has 10 by 10 pixels. On the screen, a pixel is a hundredth of the picture's height; on
// the map, it is a hundredth of a unit.
TEST_F(Figures, NumbersInTheFieldFaceTheViewer) {
  auto digit = std::make_shared<Sprite>(std::make_shared<Texture>(10, 10));
  auto& number = *Instantiate("number", nullptr, [&](Object& o) {
                    auto& mesh = o.Add<SeenNumber>();
                    mesh.m_NumberSprites.digits.fill(digit);
                    mesh.m_TweenTransition = o.Add<TweenGroup>();
                  }).Get<SeenNumber>();
  Camera& camera = Object::Create("eye").Add<Camera>();
  camera.aspect = 1;
  camera.fieldOfView = 90;
  // Turned on two axes, so a number that did not face the viewer would have its corner elsewhere.
  camera.object().SetRotation(FromEuler({60, 30, 0}));
  for (const float distance : {2.f, 50.f}) {
    // Straight ahead of the camera, so the number stands in the middle of the picture. "42" is 20
    // pixels wide, and its corner lies 10 to the left and 10 up.
    number.Setup(42, camera.object().forward() * distance, nullptr);
    for (const bool keepsSize : {true, false}) {
      number.m_KeepsSize = keepsSize;
      // At 90 degrees the picture is 2 * distance units high. A tenth of a unit is then .025 of it
      // at a distance of 2 and .001 at 50.
      const glm::vec2 expected = glm::vec2(-.1f, .1f) / (keepsSize ? 1 : 2 * distance);
      EXPECT_LT(glm::distance(number.CornerFor(camera), expected), 1e-4f) << distance << keepsSize;
    }
  }
}

TEST_F(Figures, LettersSpreadAndLinesKeepTheirAlignment) {
  Text& text = Make<Text>("text", {{0, 0}, {400, 100}});
  text.SetText("ab<color=#ff0000>cd</color>\nef");
  auto& spacing = text.object().Add<TextLetterSpacing>();
  const auto places = [&] {
    Geometry geometry;
    text.OnPopulateMesh(geometry);
    spacing.Modify(geometry);
    std::vector<float> x;
    for (std::size_t i = 0; i < text.layout().characters.size(); ++i) {
      // i counts hidden characters too, since the mesh is indexed by four vertices for each
      // character of the layout.
      if (text.layout().characters[i].visible) x.push_back(geometry.vertices[i * 4].position.x);
    }
    return x;
  };
  // At size 20 a spacing of 10 comes to 2 units per gap. The three gaps of "abcd" add 6, which go
  // to the right, to both sides or to the left, depending on the anchor.
  for (const auto& [anchor, first, last] : {std::tuple(TextAnchor::UpperLeft, 0.f, 6.f),
                                            {TextAnchor::UpperCenter, -3.f, 3.f},
                                            {TextAnchor::UpperRight, -6.f, 0.f}}) {
    text.SetStyle({.size = 20, .anchor = anchor});
    spacing.SetSpacing(0);
    const auto before = places();
    spacing.SetSpacing(10);
    const auto after = places();
    // Stops the test here, as the lines below index the list.
    ASSERT_EQ(after.size(), 6u);
    EXPECT_FLOAT_EQ(after[0] - before[0], first);
    EXPECT_FLOAT_EQ(after[3] - before[3], last) << "the letters in colour too";
    // The second line has one gap of its own, so its two letters move apart by 2.
    EXPECT_FLOAT_EQ(after[5] - before[5] - (after[4] - before[4]), 2);
  }
}

TEST_F(Figures, GroupsDimWhatTheyHold) {
  const Colour red(1, .5f, 0, 1), half(.5f, .5f, .5f, 1);
  Graphic& graphic = Make("graphic", {{0, 0}, {10, 10}});
  graphic.SetColour(red);
  GraphicsGroup& group = Instantiate("group", root.get(), [&](Object& o) {
                           // The graphic lies outside the group's object and is reached through
                           // the Ref alone.
                           o.Add<GraphicsGroup>().m_Graphics = {Ref<Graphic>(graphic)};
                         }).Get<GraphicsGroup>()[0];
  group.SetMultiplyColor(half);
  // Set twice on purpose: the factor applies to the original colour, so red stays at 1 * .5 = .5
  // and does not fall to .25.
  group.SetMultiplyColor(half);
  EXPECT_EQ(graphic.colour(), red * half);
  group.SetMultiplyColor(Colour(1));
  // A white factor brings back the exact colour, so the original must have been kept.
  EXPECT_EQ(graphic.colour(), red);
  Destroy(graphic.object());
  Frame();
  // The list still names the destroyed graphic; the group has to pass over it without touching it.
  group.SetMultiplyColor(half);
}

}  // namespace
