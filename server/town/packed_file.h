#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string_view>

#include "server/town/shape.h"
#include "server/town/text.h"

namespace town {

// A file of facts as assets/japan/pack.py lays it out: tables one after the other, the last of which holds
// names. They stay in the file and are read where they are asked for: it opens at once, and several threads
// may ask.
class PackedFile {
 public:
  struct Point {  // in sixteenths
    int32_t x, y;
    Vec ground() const { return {x / 16., y / 16.}; }
  };
  struct Bounds {
    Point low, high;
    Box ground() const { return {low.ground(), high.ground()}; }
  };
  struct Ferry {
    Point from, to;
  };

  // Throws std::runtime_error when the file isn't there or isn't one of these.
  explicit PackedFile(const std::filesystem::path& path);
  ~PackedFile();
  PackedFile(const PackedFile&) = delete;
  PackedFile& operator=(const PackedFile&) = delete;

  template <class Row>
  void Read(std::span<const Row>& table) {  // in the order of the file
    const auto [data, count] = Next(sizeof(Row));
    table = {reinterpret_cast<const Row*>(data), count};
  }
  int sum() const;  // of all that it holds

 private:
  std::pair<const char*, size_t> Next(size_t row);

  std::string_view file_;
  size_t read_ = 0;  // tables
};

// Each text once: Japanese, a zero, English, a zero.
Text NameAt(std::span<const char> names, uint32_t at);

// Each point of a line has a size: what it adds to the line, as twice the logarithm of a length. This is
// the least that is seen.
int SizeOf(double detail);
inline constexpr int kEndOfLine = 255;  // these always stay

}  // namespace town
