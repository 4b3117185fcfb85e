#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

#include "server/town/packed_file.h"
#include "server/town/region.h"

namespace town {

// The numbers in a block's id.
struct BlockKey {
  int32_t column, row, number;
  auto operator<=>(const BlockKey&) const = default;
};

// Facts that require a look at all of Japan: the number of blocks in each region, and the crossings that
// connect land without a street or ferry. count-blocks computes them, and must run again when blocks,
// quarters or ferries change.
class Totals {
 public:
  struct Crossing {
    BlockKey here, there;
  };

  explicit Totals(const std::filesystem::path& file);

  int edition() const { return file_.sum(); }
  int64_t BlocksIn(const RegionFacts& region) const;
  std::span<const Crossing> crossings() const { return crossings_; }  // each crossing is listed once

 private:
  PackedFile file_;
  std::span<const Crossing> crossings_;
  std::vector<int64_t> quarters_, regions_;  // municipalities without quarters follow the quarters
};

inline constexpr char kTotalsFile[] = "assets/japan/totals.bin";
const Totals& TotalsOfJapan();

}  // namespace town
