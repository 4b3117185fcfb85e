#include "devtools/map_view/block_lists.h"

#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"

namespace devtools {

using field::CityBlock;

namespace {

void AddLine(std::vector<std::string>& parts, const std::string& line) {
  if (parts.empty() || parts.back().size() + line.size() + 1 > kLongestPart) parts.emplace_back();
  parts.back() += line + "\n";
}

}  // namespace

std::vector<std::string> ListBlocks(const field::CityBlockManager& city) {
  std::vector<std::string> parts;
  city.ForEachBlock([&](const CityBlock& block) { AddLine(parts, block.uniqId()); });
  return parts;
}

std::vector<std::string> ListUnpaintedBlocks(const field::CityBlockManager& city) {
  std::vector<std::string> parts;
  AddLine(parts, "字ID:街区ID");
  city.ForEachBlock([&](const CityBlock& block) {
    if (!block.painted()) AddLine(parts, block.sectionBlockId() + ":" + block.uniqId());
  });
  return parts;
}

}  // namespace devtools
