#include "engine/render/picture_head.h"

#include <algorithm>
#include <string_view>

namespace engine {

namespace {

// Reads numbers and text from bytes. Beyond their end, all bytes are 0.
struct Bytes {
  std::span<const std::uint8_t> data;
  bool littleEndian = false;

  unsigned At(std::size_t i) const { return i < data.size() ? data[i] : 0; }
  unsigned Number(std::size_t i, int bytes) const {
    unsigned number = 0;
    for (int k = 0; k < bytes; ++k) number = number << 8 | At(i + (littleEndian ? bytes - 1 - k : k));
    return number;
  }
  bool Has(std::size_t i, std::string_view text) const {
    return i + text.size() <= data.size() &&
           std::equal(text.begin(), text.end(), data.begin() + i,
                      [](char c, std::uint8_t b) { return std::uint8_t(c) == b; });
  }
};

// Returns the orientation from the Exif segment of a JPEG file, a table of numbered values. 1 if there is
// none.
int ReadOrientation(Bytes segment) {
  constexpr std::size_t kTable = 6;  // the table follows the word "Exif"
  constexpr unsigned kOrientation = 0x112;
  if (!segment.Has(0, "Exif")) return 1;
  segment.data = segment.data.subspan(std::min(kTable, segment.data.size()));
  segment.littleEndian = segment.Has(0, "II");
  const std::size_t first = segment.Number(4, 4), count = segment.Number(first, 2);
  for (std::size_t i = 0; i < count && first + 2 + 12 * i < segment.data.size(); ++i) {
    const std::size_t entry = first + 2 + 12 * i;
    if (segment.Number(entry, 2) == kOrientation) return int(segment.Number(entry + 8, 2));
  }
  return 1;
}

}  // namespace

PictureHead ReadPictureHead(std::span<const std::uint8_t> data) {
  const Bytes file{data};
  if (data.size() > 24 && file.Has(0, "\x89PNG"))
    return {static_cast<int>(file.Number(16, 4)), static_cast<int>(file.Number(20, 4))};
  if (!file.Has(0, "\xff\xd8")) return {};
  PictureHead head;
  for (std::size_t i = 2; i + 9 < data.size() && file.At(i) == 0xff;) {
    const unsigned kind = file.At(i + 1), length = file.Number(i + 2, 2);
    if (kind == 0xe1) {
      const std::size_t begin = i + 4, end = std::min<std::size_t>(i + 2 + length, data.size());
      // Other data of photos, such as their ratings, is in segments of the same kind.
      if (begin < end && head.orientation == 1)
        head.orientation = ReadOrientation({data.subspan(begin, end - begin)});
    }
    if (kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc) {
      head.height = static_cast<int>(file.Number(i + 5, 2));
      head.width = static_cast<int>(file.Number(i + 7, 2));
      head.isForPrint = file.At(i + 9) == 4;
      return head;
    }
    i += 2 + std::max(length, 2u);
  }
  return {};
}

PictureHead ReadTgaHead(std::span<const std::uint8_t> data) {
  const Bytes file{data, true};
  return {static_cast<int>(file.Number(12, 2)), static_cast<int>(file.Number(14, 2))};
}

std::shared_ptr<Texture> Upright(std::shared_ptr<Texture> picture, int orientation) {
  if (orientation <= 1 || orientation > 8) return picture;
  const int w = picture->width, h = picture->height;
  const bool lies = orientation > 4;
  auto turned = std::make_shared<Texture>(lies ? h : w, lies ? w : h);
  for (int y = 0; y < turned->height; ++y) {
    for (int x = 0; x < turned->width; ++x) {
      // Finds the source pixel: axes are swapped in a picture that lies on its side, and reversed where its
      // orientation demands it.
      int fromX = lies ? y : x, fromY = lies ? x : y;
      if (orientation == 2 || orientation == 3 || orientation == 7 || orientation == 8) fromX = w - 1 - fromX;
      if (orientation == 3 || orientation == 4 || orientation == 6 || orientation == 7) fromY = h - 1 - fromY;
      std::copy_n(&picture->pixels[(std::size_t(fromY) * w + fromX) * 4], 4,
                  &turned->pixels[(std::size_t(y) * turned->width + x) * 4]);
    }
  }
  return turned;
}

}  // namespace engine
