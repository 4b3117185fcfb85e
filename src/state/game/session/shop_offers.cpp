#include "state/game/session/shop_offers.h"

#include <algorithm>

#include "framework/objects/call.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/shops.h"
#include "network/services/shops.h"
#include "save/player_save.h"
#include "save/progress.h"
#include "save/settings.h"
#include "state/game/reading/reading.h"

namespace state {

namespace {

using Products = std::vector<ShopProduct>;

bool IsOffered(const masterdata::OpWalkStoneShopList& line, std::int64_t now) {
  return (line.saleStart == 0 || line.saleStart <= now) && (line.saleEnd == 0 || now <= line.saleEnd);
}

// Puts a product on a shelf. It replaces a product in the same place whose priority number is higher.
void Put(Products& shelf, ShopProduct product) {
  const auto& line = *product.masterData;
  const auto other = std::ranges::find_if(shelf, [&](const ShopProduct& p) {
    return p.masterData->placement == line.placement && p.masterData->sortNum == line.sortNum &&
           p.masterData->priority > line.priority;
  });
  if (other != shelf.end()) {
    *other = std::move(product);
  } else {
    shelf.push_back(std::move(product));
  }
}

std::vector<std::int32_t> OnShelves(const Products& products, std::initializer_list<const char*> placements) {
  std::vector<std::int32_t> ids;
  for (const char* placement : placements) {
    for (const ShopProduct& product : PickGroup(products, placement)) ids.push_back(product.id);
  }
  return ids;
}

}  // namespace

bool ShopOffers::CheckWalkStoneShopBadge() const {
  return session_.save.progress.HasNewWalkStones(walkStones_);
}
bool ShopOffers::CheckConvenientFunctionBadge() const {
  return session_.save.progress.HasNewConvenientFunctions(convenientFunctions_);
}

ShopStock ShopOffers::FillStock(const Bought& bought) const {
  ShopStock stock;
  for (const auto& line : session_.tables.opWalkStoneShopListDictionary()) {
    if (!IsOffered(line, Now())) continue;
    const auto known = std::ranges::find(bought, line.id, &Bought::value_type::id);
    const auto [id, count, kept] = known == bought.end() ? Bought::value_type() : *known;
    const bool isSoldOut = line.purchaseLimitNum != 0 && count >= line.purchaseLimitNum;
    ShopProduct product(session_.tables.GetOpWalkStoneShopList(line.id), count);
    product.keptCount = kept;
    Put(isSoldOut ? stock.soldOut : stock.sell, std::move(product));
  }
  for (Products* shelf : {&stock.sell, &stock.soldOut}) {
    for (ShopProduct& product : *shelf) product.Setup();
    std::ranges::stable_sort(*shelf, {}, [](const ShopProduct& p) { return p.masterData->sortNum; });
  }
  return stock;
}

ShopStock ShopOffers::Reflect(ReflectType type, const Bought& bought) {
  bought_ = bought;
  ShopStock stock = FillStock(bought);
  if (!session_.isEnabled) return stock;
  walkStones_ = OnShelves(stock.sell, {"shop_special", "shop_walkstone"});
  convenientFunctions_ =
      OnShelves(stock.sell, {"convenient_function_autopaint", "convenient_function_paint_reserved"});
  save::Progress& progress = session_.save.progress;
  if (type == ReflectType::WalkStoneShop) progress.SetSeenWalkStones(walkStones_);
  if (type == ReflectType::ConvenientFunction) progress.SetSeenConvenientFunctions(convenientFunctions_);
  return stock;
}

void ShopOffers::Fetch(ReflectType type, std::function<void(const ShopStock&)> onSuccess) {
  std::make_shared<network::services::MyWalkStonesShop>()->Get(
      session_.save.settings.age(),
      framework::WhileAlive(*this, [this, type, onSuccess = std::move(onSuccess)](const Bought& bought) {
        framework::Call(onSuccess, Reflect(type, bought));
      }));
}

bool ShopOffers::IsGone(const masterdata::OpItemShopList& thing) const {
  const auto bought = thingsBought_.find(thing.id);
  return thing.purchaseLimitNum != 0 && bought != thingsBought_.end() &&
         bought->second >= thing.purchaseLimitNum;
}

void ShopOffers::FetchThings(std::function<void()> onSuccess) {
  using Things = std::vector<network::records::BillingItemShop::Product>;
  std::make_shared<network::services::MyBillingItemsShop>()->Get(
      framework::WhileAlive(*this, [this, onSuccess = std::move(onSuccess)](const Things& things) {
        for (const auto& thing : things) thingsBought_[thing.id] = thing.purchaseCount.value_or(0);
        framework::Call(onSuccess);
      }));
}

}  // namespace state
