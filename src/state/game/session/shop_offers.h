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

// What the shops sell for real money, and whether the player has seen it; and what was bought for walk
// stones.
class ShopOffers : public engine::Tracked {
 public:
  enum class ReflectType { Home, WalkStoneShop, ConvenientFunction };  // the screen that asks

  explicit ShopOffers(SessionContext& session) : session_(session) {}

  bool CheckWalkStoneShopBadge() const;  // something new
  bool CheckConvenientFunctionBadge() const;

  using Bought = std::vector<network::records::WalkStoneShop::WalkStoneProduct>;
  // What is on offer now, for a player who has bought so much.
  ShopStock Reflect(ReflectType type, const Bought& bought);
  ShopStock Look(ReflectType type) { return Reflect(type, bought_); }  // by the last reply
  // Asks the server how much that is.
  void Fetch(ReflectType type, std::function<void(const ShopStock&)> onSuccess);

  // Some things are sold only so many times.
  bool IsGone(const masterdata::OpItemShopList& thing) const;
  void AddPurchase(std::int32_t thingId) { ++thingsBought_[thingId]; }
  void FetchThings(std::function<void()> onSuccess);

 private:
  ShopStock FillStock(const Bought& bought) const;

  SessionContext& session_;
  Bought bought_;
  std::map<std::int32_t, std::int32_t> thingsBought_;  // how often, by their ids
  std::vector<std::int32_t> walkStones_, convenientFunctions_;
};

}  // namespace state
