#include <gmock/gmock.h>

#include <map>
#include <set>

#include "server/bag.h"
#include "server/painting.h"
#include "server/routes/routes.h"
#include "server/treasure.h"

// Compares what walk stones buy with the walks on which they are found. The numbers come from the tables, for
// several towns.

namespace server {
namespace {

constexpr double kMetresOfHour = 4000;  // also the length of an ordinary day's walk
constexpr double kMetresOfDegree = 111'200;
constexpr town::Place kTowns[] = {{35.68, 139.76}, {35.17, 136.9}, {34.7, 135.5}, {43.06, 141.35}};

struct Gain {
  double experience = 0, stones = 0, blocks = 0, area = 0;
  Gain operator+(const Gain& other) const {
    return {experience + other.experience, stones + other.stones, blocks + other.blocks, area + other.area};
  }
  Gain operator-(const Gain& other) const {
    return {experience - other.experience, stones - other.stones, blocks - other.blocks, area - other.area};
  }
};

struct Worth : testing::Test {
  // Returns what painting a block brings, including the average content of its box.
  Gain Paint(const std::string& id, bool isWalked) {
    const town::BlockFacts block = *town.FindBlock(id);
    Gain gain{double(Earned(ExperienceOf(block), isWalked)), 0, 1, block.area};
    const auto box = std::ranges::find(tables.boxes, BoxOn(tables, id, block), &rows::CriterionBox::id);
    if (box == tables.boxes.end()) return gain;
    const int most = box->walkStoneMax, least = box->walkStoneMin;
    for (int stones = least; stones <= most; ++stones)
      gain.stones += stones * (isWalked ? 1 : .1) * box->walkStoneRate / 100 / (most - least + 1);
    return gain;
  }
  Gain PaintAround(double radius) {
    Gain gain;
    for (const town::Place& place : kTowns) {
      for (const std::string& id : town.BlocksTouched(place, radius)) gain = gain + Paint(id, false);
    }
    return gain;
  }
  Gain Walk(double metres, double radius) {
    const auto [walk, isNew] = walks.try_emplace({metres, radius});
    Gain& gain = walk->second;
    if (!isNew) return gain;
    const double step = radius / 2;
    for (town::Place place : kTowns) {
      std::set<std::string> ids;
      for (double way = 0; way < metres; way += step, place.lat += step / kMetresOfDegree) {
        for (const std::string& id : town.BlocksTouched(place, radius)) {
          if (ids.insert(id).second) gain = gain + Paint(id, true);
        }
      }
    }
    return gain;
  }
  Gain PaintFromAfar(double points) {
    Gain gain;
    for (const town::Place& place : kTowns) {
      double left = points;
      for (const std::string& id : town.BlocksTouched(place, 1500)) {
        left -= double(PriceOf(*town.FindBlock(id)));
        if (left < 0) break;
        gain = gain + Paint(id, false);
      }
    }
    return gain;
  }
  // Returns the value of a gain in walk stones, as an average of the towns. This includes a share of the
  // rewards for the next rank and for goals, for a player of the given rank.
  double StonesOf(const Gain& gain, const rows::PlayerRank& rank) {
    constexpr int kRank = 0, kArea = 10;                       // kinds of goals
    constexpr double kExperience = 100, kSquareMetres = 7000;  // averages of a block
    constexpr double kShare = 1. / std::size(kTowns);
    double stones = gain.stones * kShare;
    for (const auto& next : tables.ranks) {
      if (next.rank != rank.rank + 1) continue;
      double prize = next.walkStone;
      for (const auto& goal : tables.achievements)
        prize += goal.type == kRank && goal.unlockValue == next.rank ? goal.reward1Count : 0;
      stones += prize * gain.experience * kShare / double(next.rankExp - rank.rankExp);
    }
    const double blocks = double(rank.rankExp) / kExperience;
    for (const int kind : {int(Counter::BlockPaintCount), kArea}) {
      const double done = blocks * (kind == kArea ? kSquareMetres : 1);
      const double more = (kind == kArea ? gain.area : gain.blocks) * kShare;
      double last = 0;
      for (const auto& goal : tables.achievements) {
        if (goal.type != kind) continue;
        const double from = std::exchange(last, double(goal.unlockValue));
        if (from <= done && done < last) stones += goal.reward1Count * more / (last - from);
      }
    }
    return stones;
  }
  // Returns what a number of efficacies add to a walk while they last.
  Gain Widen(const rows::FieldEfficacyData& efficacy, double radius, int count = 1) {
    if (tables.EfficacyKind(efficacy.id) != rows::EfficacyKind::CircleRangeUp) return {};
    const double metres = efficacy.efficacyDuration / 60. * count * kMetresOfHour;
    return Walk(metres, (radius + efficacy.efficacyValue) * (1 + efficacy.efficacyCoefficient)) -
           Walk(metres, radius);
  }
  Gain Buy(const rows::OpItemShopList& product, const rows::PlayerRank& rank) {
    if (product.productId == "wow") return PaintAround(rank.playerCircle * tables.Constant("WOW_RANGE_RATE"));
    if (product.productId == "qmp_charge") return PaintFromAfar(rank.maxQmp);
    if (product.productId == "random_state_all") return PaintAround(120);
    Gain gain;
    if (product.productId == "circle_expansion") {
      const float more = float(tables.Constant("CIRCLE_EXPANSION_RANGE_RATE") - 1);
      gain = Widen(*std::ranges::find(tables.efficacies, more, &rows::FieldEfficacyData::efficacyCoefficient),
                   rank.playerCircle);
    }
    for (const auto& [item, count] : rows::ItemsOf(product)) {
      for (const int efficacy : tables.EfficaciesOf(*tables.Item(item)))
        gain = gain + Widen(*tables.Efficacy(efficacy), rank.playerCircle, count);
    }
    return gain;
  }

  town::Town town;
  const Tables tables{MASTERDATA_FOLDER};
  std::map<std::pair<double, double>, Gain> walks;  // gains by distance and radius in metres
};

// If stones bought more than the walks on which they are found, nobody would have to walk.
TEST_F(Worth, NoStoneBuysMoreThanTheWalksOnWhichItIsFound) {
  const double harvest = tables.harvests.back().maxStones;
  for (const rows::PlayerRank& rank : tables.ranks) {
    // On a day, the player can spend the walking points of the morning and those that the walk brings.
    Gain day = Walk(kMetresOfHour, rank.playerCircle) +
               PaintFromAfar(rank.maxQmp + kMetresOfHour * rank.moveQmpRate);
    day.stones += harvest * std::size(kTowns);
    for (const rows::OpItemShopList& product : tables.items) {
      const Gain bought = Buy(product, rank);
      const double price = product.purchasePrice * double(std::size(kTowns));
      EXPECT_LT(bought.experience / price, day.experience / day.stones)
          << product.productId << " at rank " << rank.rank;
      EXPECT_LT(bought.stones, price) << product.productId << " at rank " << rank.rank;
    }
  }
}

// If a product brought back its price, a player could sit at home and buy it again and again.
TEST_F(Worth, WhatPaintsWithoutAWalkDoesNotBringItsPriceBack) {
  for (const rows::PlayerRank& rank : tables.ranks) {
    for (const auto& [id, isOnSale] : {std::pair("qmp_charge", rank.remote),
                                       {"wow", rank.wow},
                                       {"random_state_all", rank.convenientFunction}}) {
      const auto& product = *tables.ItemProduct(id);
      if (isOnSale)
        EXPECT_LT(StonesOf(Buy(product, rank), rank), product.purchasePrice)
            << id << " at rank " << rank.rank;
    }
  }
}

// ---- Players who look for profit

// The blocks around a place, with the price and the box of each one.
class Chests {
 public:
  Chests(town::Town& town, const Tables& tables, town::Place place) {
    constexpr int kSections = 6;                   // number of sections to each side
    constexpr double kWorth[] = {0, .3, .6, 2.1};  // walk stones in each kind of chest if opened remotely
    std::map<std::string, std::vector<std::string>> neighbours;
    const auto [column, row] = town::CellAt(town::FromPlace(place));
    for (int x = column - kSections; x <= column + kSections; ++x) {
      for (int y = row - kSections; y <= row + kSections; ++y) {
        const auto section = town.SectionAt(x, y);
        const auto bonds = town.BondsOf(x, y);
        for (size_t i = 0; i < section->blocks.size(); ++i) {
          const std::string id = town::BlockId(*section, section->blocks[i].number);
          const town::BlockFacts facts = *town.FindBlock(id);
          numbers_[id] = blocks_.size();
          blocks_.push_back({id, PriceOf(facts), kWorth[BoxOn(tables, id, facts)], {}});
          for (const auto& other : (*bonds)[i].neighbors) neighbours[id].push_back(town::BlockId(other));
        }
      }
    }
    for (Block& block : blocks_) {
      for (const std::string& id : neighbours[block.id]) {
        if (const auto other = numbers_.find(id); other != numbers_.end())
          block.neighbours.push_back(other->second);
      }
    }
  }

  // Returns the blocks on the way from chest to chest, as far as the points last. The next chest is always
  // the one that brings most for its price.
  std::vector<std::string> Ways(const std::vector<std::string>& painted, int64_t points) const {
    std::vector<bool> isPainted(blocks_.size());
    for (const std::string& id : painted) isPainted[numbers_.at(id)] = true;
    std::vector<std::string> ways;
    for (;;) {
      constexpr size_t kNone = size_t(-1);
      std::vector<int64_t> costs(blocks_.size(), points + 1);
      std::vector<size_t> from(blocks_.size(), kNone);
      std::set<std::pair<int64_t, size_t>> next;
      for (size_t i = 0; i < blocks_.size(); ++i)
        if (isPainted[i]) next.emplace(costs[i] = 0, i);
      size_t chest = kNone;
      double most = 0;
      while (!next.empty()) {
        const auto [cost, i] = next.extract(next.begin()).value();
        if (const double worth = cost > 0 ? blocks_[i].worth / double(cost) : 0; worth > most) {
          most = worth;
          chest = i;
        }
        for (const size_t other : blocks_[i].neighbours) {
          const int64_t more = cost + blocks_[other].price;
          if (isPainted[other] || more >= costs[other]) continue;
          next.erase({costs[other], other});
          costs[other] = more;
          from[other] = i;
          next.emplace(more, other);
        }
      }
      if (chest == kNone) return ways;
      points -= costs[chest];
      const auto begin = std::ptrdiff_t(ways.size());
      for (size_t i = chest; !isPainted[i]; i = from[i]) {
        isPainted[i] = true;
        ways.push_back(blocks_[i].id);
      }
      std::reverse(ways.begin() + begin, ways.end());
    }
  }

 private:
  struct Block {
    std::string id;
    int64_t price;
    double worth;
    std::vector<size_t> neighbours;
  };
  std::vector<Block> blocks_;
  std::map<std::string, size_t> numbers_;
};

// Items for which the bag has no room become walk stones.
TEST_F(Worth, PointsForTheWaysToChestsDoNotBringTheirPriceBack) {
  enum class Bag { Empty, Full, LargestAndFull };
  const auto ask = [](Call& call, const std::vector<Route>& routes, const std::string& path, json body) {
    call.body = std::move(body);
    const auto wanted = [&](const Route& route) { return path == route.path && *route.method == 'P'; };
    return json::parse(std::ranges::find_if(routes, wanted)->handle(call).text);
  };
  const auto& refill = *tables.ItemProduct("qmp_charge");
  std::map<std::pair<Bag, int>, Gain> gains;
  for (const town::Place& place : kTowns) {
    const Chests chests(town, tables, place);
    const std::vector<std::string> home = town.BlocksTouched(place, 400);
    for (const rows::PlayerRank& rank : tables.ranks) {
      const auto ways = chests.Ways(home, rank.maxQmp);
      for (const Bag bag : {Bag::Empty, Bag::Full, Bag::LargestAndFull}) {
        if (!rank.remote) continue;
        Store store("");
        Call call{store, town, tables, 1'800'000'000 + rank.rank};
        Player& player = call.loaded.emplace();
        player.experience = rank.rankExp;
        player.free_stones = refill.purchasePrice;
        player.points_at = call.now;
        if (bag == Bag::LargestAndFull) player.inventory = tables.Constant("ITEM_BOX_LIMIT");
        for (const auto& item : tables.goods) {
          if (bag != Bag::Empty) ChangeBag(call, item.id, item.limitCount);
        }
        for (const std::string& id : home)
          store.Run("INSERT INTO blocks VALUES(?, ?, ?, 0, 0, 0)", call.playerId, id, BlockState::kPainted);
        ask(call, kShopRoutes, "/my/billingItemsShop", {{"id", refill.id}, {"count", 1}});
        const json reply = ask(call, kBlockRoutes, "/my/states/remote", {{"blockIds", ways}});
        const int64_t ofRanks = reply["walkStone"]["earned"];
        Gain& gain = gains[{bag, rank.rank}];
        gain = gain + Gain{double(player.experience - rank.rankExp), double(player.free_stones - ofRanks),
                           double(ways.size()), double(player.area)};
      }
    }
  }
  EXPECT_EQ(gains.size(), 3 * std::ranges::count(tables.ranks, true, &rows::PlayerRank::remote));
  for (const auto& [way, gain] : gains) {
    const auto& [bag, rank] = way;
    EXPECT_GT(gain.stones, 0) << "it is worth something, at rank " << rank;
    EXPECT_LT(StonesOf(gain, tables.ranks[size_t(rank) - 1]), refill.purchasePrice)
        << "at rank " << rank << " with bag " << int(bag);
  }
}

}  // namespace
}  // namespace server
