#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <vector>

#include "engine/scene/ref.h"
#include "network/records/shops.h"
#include "state/game/items/shop_product.h"
#include "state/game/session/session_context.h"

namespace masterdata {
struct OpItemShopList;
}

namespace state {

// The shops' products for real money, and whether the player has seen them. Also counts what the player has
// bought for walk stones.
class ShopOffers : public engine::Tracked {
 public:
  enum class ReflectType { Home, WalkStoneShop, ConvenientFunction };  // the screen that shows the products

  explicit ShopOffers(SessionContext& session) : session_(session) {}

  bool CheckWalkStoneShopBadge() const;  // whether there is something new in the shop
  bool CheckConvenientFunctionBadge() const;

  using Bought = std::vector<network::records::WalkStoneShop::WalkStoneProduct>;
  // Returns the products that are on offer now, for a player with these purchases.
  ShopStock Reflect(ReflectType type, const Bought& bought);
  ShopStock Look(ReflectType type) { return Reflect(type, bought_); }  // uses the last known purchases
  // Requests the player's purchases from the server, then passes the products that are on offer to
  // `onSuccess`.
  void Fetch(ReflectType type, std::function<void(const ShopStock&)> onSuccess);

  // Whether the player has already bought a product as often as its limit allows.
  bool IsGone(const masterdata::OpItemShopList& thing) const;
  void AddPurchase(std::int32_t thingId) { ++thingsBought_[thingId]; }
  void FetchThings(std::function<void()> onSuccess);

 private:
  ShopStock FillStock(const Bought& bought) const;

  SessionContext& session_;
  Bought bought_;
  std::map<std::int32_t, std::int32_t> thingsBought_;  // number of purchases, by product id
  std::vector<std::int32_t> walkStones_, convenientFunctions_;
};

}  // namespace state
