/*
 * Writes pictures into a temporary folder and has NotePicture::Make read them, which gives either
 * a picture ready to send or the reason for refusing it. Random pixels make the files large enough
 * to need shrinking, and the result is decoded again to compare its shape with that of the source.
 */
#include "screens/notes/note_picture.h"

#include <gmock/gmock.h>

#include <random>

#include "engine/files/files.h"
#include "engine/render/picture.h"
#include "tests/engine/services/temp_folder.h"

namespace screens {
namespace {

using Error = NotePicture::Error;

struct NotePictureTest : testing::Test {
  std::variant<Error, NotePicture> Make(const std::string& name, const std::vector<std::uint8_t>& bytes) {
    // The length is passed along, so zero bytes inside a picture don't cut it short.
    engine::WriteFile(folder / name, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    return NotePicture::Make(folder / name);
  }
  // Returns a picture of random pixels, which can hardly be compressed.
  static engine::Texture Noise(int width, int height) {
    engine::Texture picture(width, height);
    // Has the default seed, so the pixels are the same in each run.
    std::minstd_rand random;
    for (auto& value : picture.pixels) value = static_cast<std::uint8_t>(random());
    // Each fourth byte is the alpha value, and 255 makes the pixel opaque.
    for (std::size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 255;
    return picture;
  }
  engine::TempFolder folder;
};

TEST_F(NotePictureTest, ALargeOneIsMadeSmallEnoughInItsOwnFormat) {
  const engine::Texture photo = Noise(1600, 800);
  for (const auto& [name, bytes, type] : {std::tuple("cat.JPG", engine::EncodeJpeg(photo), "image/jpeg"),
                                          {"cat.png", engine::EncodePng(photo), "image/png"}}) {
    // Without this a source below the limit could pass the test unchanged.
    ASSERT_GT(bytes.size(), NotePicture::kMostBytes);
    const auto made = Make(name, bytes);
    const auto* picture = std::get_if<NotePicture>(&made);
    ASSERT_NE(picture, nullptr) << name;
    EXPECT_EQ(picture->mimeType, type);
    EXPECT_EQ(picture->name, name);
    EXPECT_LE(picture->data.size(), NotePicture::kMostBytes);
    EXPECT_GT(picture->data.size(), NotePicture::kMostBytes / 5) << "not smaller than it has to be";
    const auto sent = engine::DecodePicture(picture->data, name);
    ASSERT_NE(sent, nullptr);
    // 1600 by 800 is a ratio of 2. The tolerance leaves room for sides rounded to whole pixels.
    EXPECT_NEAR(float(sent->width) / sent->height, 2, .05f);
    EXPECT_EQ(sent->width, picture->texture->width);
  }
}

TEST_F(NotePictureTest, ASmallOneKeepsItsSize) {
  const auto made = Make("cat.jpeg", engine::EncodeJpeg(Noise(120, 90)));
  ASSERT_TRUE(std::holds_alternative<NotePicture>(made));
  EXPECT_EQ(std::get<NotePicture>(made).texture->width, 120);
}

TEST_F(NotePictureTest, WhatCantBeUsedIsRefusedForItsReason) {
  const auto png = engine::EncodePng(Noise(8, 8));
  auto huge = png;  // a picture whose header claims gigabytes
  // A PNG has its width in bytes 16 to 19 and its height in 20 to 23, highest byte first. 8
  // becomes 0x7f08 = 32520 on both sides, which is over 4 GB at four bytes a pixel.
  huge[18] = huge[22] = 0x7f;
  auto half = png;
  half.resize(half.size() / 2);
  const struct {
    const char* name;
    std::vector<std::uint8_t> bytes;
    Error error;
  } kCases[] = {{"huge.png", huge, Error::TooLarge},
                {"wide.png", engine::EncodePng(Noise(6000, 1)), Error::TooLarge},
                {"cat.gif", png, Error::UnsupportedType},
                {"png", png, Error::UnsupportedType},
                {"half.png", half, Error::Unknown},
                {"empty.jpg", {}, Error::Unknown}};
  for (const auto& [name, bytes, error] : kCases) {
    const auto made = Make(name, bytes);
    ASSERT_TRUE(std::holds_alternative<Error>(made)) << name;
    EXPECT_EQ(std::get<Error>(made), error) << name;
  }
  EXPECT_EQ(std::get<Error>(NotePicture::Make(folder / "gone.png")), Error::Unknown);
}

}  // namespace
}  // namespace screens
