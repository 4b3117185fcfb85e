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
  double experience = 0, stones = 0;
  Gain operator+(const Gain& other) const { return {experience + other.experience, stones + other.stones}; }
  Gain operator-(const Gain& other) const { return {experience - other.experience, stones - other.stones}; }
};

struct Worth : testing::Test {
  // Of painting it: what its box holds on the average, too.
  Gain Paint(const std::string& id) {
    const town::BlockFacts block = *town.FindBlock(id);
    Gain gain{double(ExperienceOf(block))};
    const auto box = std::ranges::find(tables.boxes, BoxOn(tables, id, block), &rows::CriterionBox::id);
    if (box != tables.boxes.end())
      gain.stones = box->walkStoneRate / 100. * (box->walkStoneMin + box->walkStoneMax) / 2;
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
          if (ids.insert(id).second) gain = gain + Paint(id);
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
        gain = gain + Paint(id);
      }
    }
    return gain;
  }
  // What some of an efficacy add to a walk, as long as they last.
  Gain Widen(const rows::FieldEfficacyData& efficacy, double radius, int count = 1) {
    if (tables.EfficacyKind(efficacy.id) != rows::EfficacyKind::CircleRangeUp) return {};
    const double metres = efficacy.efficacyDuration / 60. * count * kMetresOfHour;
    return Walk(metres, (radius + efficacy.efficacyValue) * (1 + efficacy.efficacyCoefficient)) -
           Walk(metres, radius);
  }
  Gain Buy(const rows::OpItemShopList& product, const rows::PlayerRank& rank) {
    if (product.productId == "wow") return Walk(1, rank.playerCircle * tables.Constant("WOW_RANGE_RATE"));
    if (product.productId == "qmp_charge") return PaintFromAfar(rank.maxQmp);
    if (product.productId == "random_state_all") return Walk(1, 120);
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
    Gain day = Walk(kMetresOfHour, rank.playerCircle) + PaintFromAfar(kMetresOfHour * rank.moveQmpRate);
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

}  // namespace
}  // namespace server
