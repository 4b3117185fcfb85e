#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <glm/vec2.hpp>

#include "engine/render/picture.h"

using namespace engine;

namespace {

// Returns a picture in which red increases to the right, and green downwards.
Texture Gradient(int width, int height) {
  Texture picture(width, height);
  for (int i = 0; i < width * height; ++i) {
    std::uint8_t* p = &picture.pixels[i * 4];
    p[0] = static_cast<std::uint8_t>(i % width * 255 / (width - 1));
    p[1] = static_cast<std::uint8_t>(i / width * 255 / (height - 1));
    p[3] = 255;
  }
  return picture;
}

int Difference(const Texture& a, const Texture& b) {
  int most = 0;
  for (std::size_t i = 0; i < a.pixels.size(); ++i)
    most = std::max(most, std::abs(a.pixels[i] - b.pixels[i]));
  return most;
}

TEST(Picture, ComesBackFromItsFiles) {
  const Texture picture = Gradient(33, 20);
  const auto png = DecodePicture(EncodePng(picture), "png"),
             jpeg = DecodePicture(EncodeJpeg(picture), "jpeg");
  ASSERT_NE(png, nullptr);
  ASSERT_NE(jpeg, nullptr);
  EXPECT_EQ(png->width, 33);
  EXPECT_EQ(png->height, 20);
  EXPECT_EQ(Difference(picture, *png), 0);
  EXPECT_LT(Difference(picture, *jpeg), 24);
}

TEST(Picture, ABrokenOneGivesNothing) {
  const Texture picture = Gradient(64, 64);
  const auto png = EncodePng(picture), jpeg = EncodeJpeg(picture);
  const auto cut = [](std::vector<std::uint8_t> data, std::size_t size) {
    data.resize(size);
    return data;
  };
  auto huge = png;
  huge[16] = 0x7f;  // the header claims a width of two thousand million pixels
  const std::string text = "<html>not found</html>";
  const std::pair<const char*, std::vector<std::uint8_t>> cases[] = {
      {"empty", {}},
      {"text", {text.begin(), text.end()}},
      {"half a png", cut(png, png.size() / 2)},
      {"head of a png", cut(png, 20)},
      {"half a jpeg", cut(jpeg, jpeg.size() / 2)},
      {"head of a jpeg", cut(jpeg, 10)},
      {"huge", huge},
  };
  for (const auto& [what, data] : cases) EXPECT_EQ(DecodePicture(data, what), nullptr) << what;
  EXPECT_EQ(ReadPicture("no/such/file.png"), nullptr);
}

TEST(Picture, ResizedKeepsItsLook) {
  const Texture picture = Gradient(64, 64);
  for (const int size : {16, 100}) {
    const auto resized = Resized(picture, size, size);
    ASSERT_EQ(resized->width, size);
    EXPECT_LT(Difference(Gradient(size, size), *resized), 10) << size;
  }
  Texture dots(4, 1);  // black and white alternate
  for (int i = 0; i < 4; ++i) dots.pixels[i * 4] = i % 2 * 255;
  EXPECT_NEAR(Resized(dots, 1, 1)->pixels[0], 127, 2) << "a smaller picture is the mean, not a choice";
}

// A camera that was held upright stores the picture on its side, and notes the orientation in the file.
TEST(Picture, IsTurnedUpright) {
  const auto jpeg = EncodeJpeg(Gradient(48, 32), 95);
  struct Case {
    std::uint8_t orientation;
    int width;
    glm::ivec2 red, green;  // the corners that are purely red and purely green; y points down
  };
  for (const auto& [orientation, width, red, green] :
       {Case{1, 48, {1, 0}, {0, 1}}, Case{3, 48, {0, 1}, {1, 0}}, Case{6, 32, {1, 1}, {0, 0}},
        Case{8, 32, {0, 0}, {1, 1}}, Case{2, 48, {0, 0}, {1, 1}}, Case{5, 32, {0, 1}, {1, 0}}}) {
    const std::uint8_t exif[] = {0xff, 0xe1, 0, 34, 'E', 'x',         'i', 'f', 0,  0,  'M', 'M',
                                 0,    42,   0, 0,  0,   8,           0,   1,   1,  18, 0,   3,
                                 0,    0,    0, 1,  0,   orientation, 0,   0,   0,  0,  0,   0,
                                 0xff, 0xe1, 0, 7,  'h', 't',         't', 'p', ':'};  // other data
    auto file = jpeg;
    file.insert(file.begin() + 2, std::begin(exif), std::end(exif));
    const auto picture = DecodePicture(file, "photo");
    ASSERT_NE(picture, nullptr);
    EXPECT_EQ(picture->width, width) << int(orientation);
    const auto at = [&](glm::ivec2 corner) {
      const int x = corner.x * (picture->width - 1), y = corner.y * (picture->height - 1);
      return &picture->pixels[std::size_t(y * picture->width + x) * 4];
    };
    EXPECT_TRUE(at(red)[0] > 200 && at(red)[1] < 60) << int(orientation);
    EXPECT_TRUE(at(green)[1] > 200 && at(green)[0] < 60) << int(orientation);
  }
}

// The file has the colours of a printer: cyan, magenta, yellow and black.
TEST(Picture, OneOfInksHasItsColours) {
  const auto picture = ReadPicture(FIXTURES "/four_inks.jpg");
  ASSERT_NE(picture, nullptr);
  const std::uint8_t wanted[] = {220, 40, 90, 255};
  for (int i = 0; i < 4; ++i) EXPECT_NEAR(picture->pixels[i], wanted[i], 2) << i;
}

}  // namespace
