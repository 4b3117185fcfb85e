#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

#include "server/town/packed_file.h"
#include "server/town/region.h"

namespace town {

// The numbers that a block's id is made of.
struct BlockKey {
  int32_t column, row, number;
  auto operator<=>(const BlockKey&) const = default;
};

// What only a look at all of Japan can tell: how many blocks there are in each region, and where crossings
// join land that no street and no ferry leads to. It is counted by count-blocks, which must run again when
// blocks, quarters or ferries change.
class Totals {
 public:
  struct Crossing {
    BlockKey here, there;
  };

  explicit Totals(const std::filesystem::path& file);

  int edition() const { return file_.sum(); }
  int64_t BlocksIn(const RegionFacts& region) const;
  std::span<const Crossing> crossings() const { return crossings_; }  // each of them once

 private:
  PackedFile file_;
  std::span<const Crossing> crossings_;
  std::vector<int64_t> quarters_, regions_;  // those without quarters stand behind the others
};

inline constexpr char kTotalsFile[] = "assets/japan/totals.bin";
const Totals& TotalsOfJapan();

}  // namespace town
