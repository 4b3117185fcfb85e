#include "server/treasure.h"

#include <functional>

#include "framework/maths/random_pickup.h"
#include "server/bag.h"
#include "server/post.h"
#include "server/town/chance.h"

namespace server {

namespace {

const rows::CriterionBox* Find(const Tables& tables, const std::string& id, const town::BlockFacts& block) {
  constexpr uint64_t kBlocksForOneBox = 20;
  const uint64_t draw = town::Mix(int64_t(std::hash<std::string>()(id)), 0, 800);
  if (block.use != town::Use::Homes || tables.boxes.empty() || draw % kBlocksForOneBox != 0) return nullptr;
  constexpr double kRates[] = {6, 3, 1};  // relative frequency; the best box comes last
  const size_t kind = framework::RandomPickup::GetRandomIndex(kRates, town::ShareOf(draw));
  return &tables.boxes[std::min(kind, tables.boxes.size() - 1)];
}

}  // namespace

int BoxOn(const Tables& tables, const std::string& id, const town::BlockFacts& block) {
  const auto* box = Find(tables, id, block);
  return box != nullptr ? box->id : 0;
}

json OpenBox(Call& call, const std::string& id, const town::BlockFacts& block, bool isWalked,
             Treasure* unseen) {
  const auto* box = Find(call.tables, id, block);
  if (box == nullptr) return nullptr;
  town::Chance chance(call.now, int64_t(std::hash<std::string>()(id)), 801);
  const auto draw = [&](int rate, int least, int most) {
    return chance.Next() * 100 < rate ? least + chance.Below(most - least + 1) : 0;
  };
  std::vector<std::pair<int, int>> content;  // items and their numbers
  const auto put = [&](int item, int count) {
    if (item != 0 && count > 0) content.emplace_back(item, count);
  };
  put(box->itemId1, draw(box->itemRate1, box->itemMin1, box->itemMax1));
  put(box->itemId2, draw(box->itemRate2, box->itemMin2, box->itemMax2));
  put(box->itemId3, draw(box->itemRate3, box->itemMin3, box->itemMax3));
  int64_t stones = draw(box->walkStoneRate, box->walkStoneMin, box->walkStoneMax);
  if (content.empty()) stones = std::max<int64_t>(stones, 1);  // a box is never empty
  json items = json::array();
  for (const auto& [item, count] : content) {
    const Found found = FindThings(call, item, count, unseen != nullptr ? unseen->items[item] : 0);
    stones += found.stones;
    if (unseen != nullptr) {
      unseen->items[item] += found.count;
    } else if (found.count > 0) {
      items.push_back(GiveItem(call, item, found.count));
    }
  }
  const int64_t tenths = stones * (isWalked ? 10 : 1);
  if (unseen != nullptr) {
    ++unseen->boxes;
    unseen->tenths += tenths;
    return nullptr;
  }
  stones = WholeStones(call, tenths);
  call.player().free_stones += stones;
  call.player().counters[Counter::WalkStoneTotal] += stones;
  return {{"id", box->id}, {"items", items}, {"freeWalkStoneCount", stones}};
}

bool SendTreasure(Call& call, const Treasure& treasure) {
  constexpr int kDays = 90;
  const town::Text why{"塗ったブロックの宝箱から", "From the chests on blocks that you painted"};
  std::vector<Gift> gifts;
  for (const auto& [item, count] : treasure.items) {
    if (count > 0) gifts.push_back({.item = item, .count = int(count)});
  }
  if (const int64_t stones = treasure.tenths != 0 ? WholeStones(call, treasure.tenths) : 0; stones > 0)
    gifts.push_back({.stones = stones});
  for (const Gift& gift : gifts) SendPresent(call, why, gift, kDays);
  return !gifts.empty();
}

}  // namespace server
