#include "screens/notes/note_picture.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/files/files.h"
#include "engine/render/picture.h"
#include "engine/render/picture_head.h"

namespace screens {

namespace {

constexpr char kJpeg[] = "image/jpeg", kPng[] = "image/png";

std::vector<std::uint8_t> Encode(const engine::Texture& picture, const std::string& mimeType) {
  return mimeType == kPng ? engine::EncodePng(picture) : engine::EncodeJpeg(picture);
}

// Returns the factor by which a picture of this many bytes is shrunk.
float ShrinkOf(std::size_t bytes) {
  const double wanted = std::floor(std::exp(-4.1082663e-7 * double(bytes)) * 100) / 100;
  return float(std::clamp(wanted, .5, .9));
}

int Shrunk(int side, float by) { return std::max(1, static_cast<int>(std::lround(float(side) * by))); }

}  // namespace

std::string NotePicture::MimeTypeOf(const std::string& fileName) {
  const std::size_t dot = fileName.rfind('.');
  if (dot == std::string::npos) return "";
  std::string type = fileName.substr(dot + 1);
  std::ranges::transform(type, type.begin(), [](unsigned char c) { return std::tolower(c); });
  if (type == "jpg" || type == "jpeg") return kJpeg;
  return type == "png" ? kPng : "";
}

std::variant<NotePicture::Error, NotePicture> NotePicture::Make(const std::filesystem::path& file) {
  NotePicture picture{.name = file.filename().string(), .mimeType = "", .data = {}, .texture = nullptr};
  picture.mimeType = MimeTypeOf(picture.name);
  if (picture.mimeType.empty()) return Error::UnsupportedType;
  const std::string content = engine::ReadFile(file).value_or("");
  const std::span bytes(reinterpret_cast<const std::uint8_t*>(content.data()), content.size());
  const auto head = engine::ReadPictureHead(bytes);
  if (std::max(head.width, head.height) >= kMostPixels) return Error::TooLarge;
  picture.texture = engine::DecodePicture(bytes, picture.name);
  if (picture.texture == nullptr) return Error::Unknown;
  // Encoding a large picture takes seconds, so it is tried only if a picture of half the size was small
  // enough.
  constexpr int kSoonWritten = 1 << 20;  // pixels; up to this size, encoding is fast
  std::vector<std::shared_ptr<engine::Texture>> halves{picture.texture};
  while (halves.back()->width * halves.back()->height > kSoonWritten) {
    const engine::Texture& whole = *halves.back();
    halves.push_back(engine::Resized(whole, whole.width / 2, whole.height / 2));
  }
  do {
    picture.texture = std::move(halves.back());
    halves.pop_back();
    picture.data = Encode(*picture.texture, picture.mimeType);
  } while (picture.data.size() <= kMostBytes && !halves.empty());
  while (picture.data.size() > kMostBytes) {
    const float by = ShrinkOf(picture.data.size());
    picture.texture = engine::Resized(*picture.texture, Shrunk(picture.texture->width, by),
                                      Shrunk(picture.texture->height, by));
    picture.data = Encode(*picture.texture, picture.mimeType);
  }
  if (picture.data.empty()) return Error::Unknown;
  return picture;
}

}  // namespace screens
