#include "server/town/totals.h"

#include <stdexcept>

namespace town {

Totals::Totals(const std::filesystem::path& file) : file_(file), regions_(size_t(Japan().municipalities())) {
  // The numbers of blocks, first for each quarter, then for each municipality without quarters. Each number
  // has seven bits in each byte, the lowest first; its last byte is below 128.
  std::span<const uint8_t> counts;
  file_.Read(counts);
  file_.Read(crossings_);
  int64_t count = 0;
  int shift = 0;
  for (const uint8_t byte : counts) {
    count |= int64_t(byte & 127) << shift;
    shift += 7;
    if (byte > 127) continue;
    quarters_.push_back(count);
    count = shift = 0;
  }
  const int quarters = Japan().quarters(), municipalities = Japan().municipalities();
  if (int(quarters_.size()) != quarters + municipalities)
    throw std::runtime_error(file.string() + " belongs to other facts: run count-blocks");
  for (int i = 0; i < int(quarters_.size()); ++i) {
    const int municipality = i < quarters ? Japan().MunicipalityOf(i) : i - quarters;
    regions_[size_t(municipality)] += quarters_[size_t(i)];
  }
  // Each region precedes the one that contains it.
  for (size_t i = 0; Japan().Find(int(i)).code != 0; ++i) {
    const auto parent = size_t(Japan().Find(int(i)).parent);
    if (parent >= regions_.size()) regions_.resize(parent + 1);
    regions_[parent] += regions_[i];
  }
}

int64_t Totals::BlocksIn(const RegionFacts& region) const {
  if (region.level > 2) return regions_[size_t(region.number)];
  const int quarter = region.number;
  return quarters_[size_t(quarter < 0 ? Japan().quarters() + ~quarter : quarter)];
}

const Totals& TotalsOfJapan() {
  static const Totals totals(kTotalsFile);
  return totals;
}

}  // namespace town
