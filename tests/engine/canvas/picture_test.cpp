/*
 * Draws canvases with OpenGL and checks the pixels that come out, so the way from graphic to
 * picture is tested as a whole. Each test builds its canvas under a DrawnUi, whose Draw steps the
 * engine by one frame and reads the result back. Rows of that picture count from the top, while
 * rectangles are placed from the bottom.
 */
#include <cstring>

#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "engine/render/texture.h"
#include "tests/engine/canvas/drawn_ui.h"

using namespace engine;

namespace {

// Compares the pixels of a drawn canvas with the expected colours.
TEST(CanvasPicture, StandsUprightInItsColours) {
  const glm::ivec2 size(60, 40);
  DrawnUi screen(size, {0, 0, 0, 1});
  Object& root = Object::Create("Canvas");
  root.Add<Canvas>();

  // The texture is red and green above blue and white. It is drawn once from the atlas and once by itself.
  for (int i = 0; i < 2; ++i) {
    auto texture = std::make_shared<Texture>(2, 2);
    texture->pixels = {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255};
    // Apart from its place, the filter is the only thing in which the second image differs from
    // the first.
    texture->filter = i == 0 ? Filter::Linear : Filter::Point;
    auto& image = Object::Create("image", &root).Add<Image>();
    image.SetSprite(std::make_shared<Sprite>(texture));
    image.rect().SetPivot({0, 0});
    image.rect().Place({0, 0}, {i * 20, 20}, {20, 20});
  }
  auto& half = Object::Create("half", &root).Add<Graphic>();
  half.SetColour({1, .5f, 0, .5f});
  half.rect().SetPivot({0, 0});
  half.rect().Place({0, 0}, {0, 0}, {20, 20});

  const auto picture = screen.Draw();
  const auto pixel = [&](int x, int fromTop) {
    const std::uint8_t* p = &picture->pixels[(fromTop * size.x + x) * 4];
    return std::vector<int>{p[0], p[1], p[2]};
  };
  for (int left : {0, 20}) {
    // The samples lie close to the corners, since a linear filter mixes the four colours towards
    // the middle of the image.
    EXPECT_EQ(pixel(left + 1, 1), (std::vector{255, 0, 0})) << left;
    EXPECT_EQ(pixel(left + 18, 1), (std::vector{0, 255, 0})) << left;
    EXPECT_EQ(pixel(left + 1, 18), (std::vector{0, 0, 255})) << left;
    EXPECT_EQ(pixel(left + 18, 18), (std::vector{255, 255, 255})) << left;
  }
  // Half of the colour over black gives 255 × .5 = 127.5 for red and 255 × .5 × .5 = 63.75 for
  // green.
  const auto mixed = pixel(10, 30);
  EXPECT_NEAR(mixed[0], 128, 1);
  EXPECT_NEAR(mixed[1], 64, 1) << "blended as the colours are written";
  EXPECT_EQ(pixel(50, 30), (std::vector{0, 0, 0}));
}

TEST(CanvasPicture, ASelectionDoesntCoverTheLetters) {
  const glm::ivec2 size(120, 60);
  DrawnUi screen(size, {1, 1, 1, 1});
  Object& root = Object::Create("Canvas");
  root.Add<Canvas>();
  Object& box = Object::Create("field", &root);
  auto& field = box.Add<InputField>();
  field.label = Object::Create("label", &box).Add<Text>();
  field.label->SetFontSize(40);
  field.label->SetColour({0, 0, 0, 1});
  field.Set("HH");
  field.Focus();
  // Draws a new frame at each call and counts exact matches, so the blended pixels at the edges of
  // letters are left out.
  const auto count = [&](const Colour& colour) {
    const auto picture = screen.Draw();
    int found = 0;
    for (std::size_t i = 0; i < picture->pixels.size(); i += 4) {
      std::uint32_t pixel = 0;
      std::memcpy(&pixel, &picture->pixels[i], 4);
      found += pixel == PackColour(colour);
    }
    return found;
  };
  const int letters = count({0, 0, 0, 1});
  EXPECT_GT(letters, 50);
  EXPECT_EQ(count(field.selectionColour), 0);
  field.SelectText(0, 2);
  // An equal number of black pixels shows that the selection lies behind the letters.
  EXPECT_EQ(count({0, 0, 0, 1}), letters);
  EXPECT_GT(count(field.selectionColour), letters);
}

}  // namespace
