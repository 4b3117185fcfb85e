#include <gmock/gmock.h>

#include <map>
#include <set>

#include "server/painting.h"
#include "server/treasure.h"

// What walk stones buy, against the walks on which they are found: reckoned from the tables, in several
// towns.

namespace server {
namespace {

constexpr double kMetresOfHour = 4000;  // and of an ordinary day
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
  // Of painting it: what its box holds on the average, too.
  Gain Paint(const std::string& id, bool isWalked) {
    const town::BlockFacts block = *town.FindBlock(id);
    Gain gain{double(Earned(ExperienceOf(block), isWalked)), 0, 1, block.area};
    const auto box = std::ranges::find(tables.boxes, BoxOn(tables, id, block), &rows::CriterionBox::id);
    if (box == tables.boxes.end()) return gain;
    const int most = box->walkStoneMax, least = box->walkStoneMin;
    for (int stones = least; stones <= most; ++stones)
      gain.stones += double(Earned(stones, isWalked)) * box->walkStoneRate / 100 / (most - least + 1);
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
  // In one town, with those of the ranks and goals to which it leads somebody who has come as far as this
  // rank.
  double StonesOf(const Gain& gain, const rows::PlayerRank& rank) {
    constexpr int kArea = 10;                                  // a kind of goal
    constexpr double kExperience = 100, kSquareMetres = 7000;  // of a block, about
    constexpr double kShare = 1. / std::size(kTowns);
    double stones = gain.stones * kShare;
    for (const auto& next : tables.ranks) {
      if (next.rank == rank.rank + 1)
        stones += next.walkStone * gain.experience * kShare / double(next.rankExp - rank.rankExp);
    }
    const double blocks = double(rank.rankExp) / kExperience;
    for (const int kind : {int(kPaints), kArea}) {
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
  // What some of an efficacy add to a walk, as long as they last.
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
  std::map<std::pair<double, double>, Gain> walks;  // by metres and radius
};

// Else nobody would have to walk.
TEST_F(Worth, NoStoneBuysMoreThanTheWalksOnWhichItIsFound) {
  const double harvest = tables.harvests.back().maxStones;
  for (const rows::PlayerRank& rank : tables.ranks) {
    // All points that there are in the morning, and those of the walk.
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

// Else one could sit at home and buy it again and again.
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

}  // namespace
}  // namespace server
