#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string_view>

#include "server/town/shape.h"
#include "server/town/text.h"

namespace town {

// A data file with the layout of assets/japan/pack.py: several tables, the last of which contains names. The
// file is memory-mapped, so it opens immediately, and several threads may read it.
class PackedFile {
 public:
  struct Point {  // in sixteenths of a metre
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

  // Throws std::runtime_error if the file is missing or has another format.
  explicit PackedFile(const std::filesystem::path& path);
  ~PackedFile();
  PackedFile(const PackedFile&) = delete;
  PackedFile& operator=(const PackedFile&) = delete;

  template <class Row>
  void Read(std::span<const Row>& table) {  // tables must be read in their order
    const auto [data, count] = Next(sizeof(Row));
    table = {reinterpret_cast<const Row*>(data), count};
  }
  int sum() const;  // checksum of the content

 private:
  std::pair<const char*, size_t> Next(size_t row);

  std::string_view file_;
  size_t read_ = 0;  // number of tables that were read
};

// Returns a name. Each is stored once: Japanese, a zero, English, a zero.
Text NameAt(std::span<const char> names, uint32_t at);

// Returns the importance of a point that is just visible if details smaller than `detail` are omitted. The
// importance is twice the logarithm of the length that the point adds to its line.
int SizeOf(double detail);
inline constexpr int kEndOfLine = 255;  // importance of the ends of a line, which are always visible

}  // namespace town
