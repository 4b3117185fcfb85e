#pragma once

#include <functional>

#include "network/records/shops.h"
#include "network/services/resource.h"

namespace network::services {

// The shop that sells for real money.
class MyWalkStonesShop : public ApiRequest {
 public:
  MyWalkStonesShop() : ApiRequest("/my/walkStonesShop") {}
  // Gets what the player has bought so far.
  void Get(std::int32_t age, OnValues<records::WalkStoneShop::WalkStoneProduct> onSuccess);
  // Reports a payment, which the server credits. The report is repeated until the server accepts or refuses
  // it, so the server may receive the same receipt twice.
  void Post(const records::WalkStoneShop::PurchaseProduct& purchaseProduct,
            OnData<records::WalkStoneShop::PurchaseResult> onSuccess, OnDone onRefused = nullptr);
};

enum class PurchaseFailure { None, NoInventorySpace, NoItemSpace, OutOfSaleTerm, NotEnoughWalkStone };

// The shop that sells for walk stones.
class MyBillingItemsShop : public ApiRequest {
 public:
  static constexpr char kPath[] = "/my/billingItemsShop";
  MyBillingItemsShop() : ApiRequest(kPath) {}
  void Get(OnValues<records::BillingItemShop::Product> onSuccess);
  void Post(const records::BillingItemShop::PurchaseProduct& purchaseProduct,
            OnData<records::BillingItemShop::PurchaseResult> onSuccess,
            std::function<void(PurchaseFailure)> onFailure = nullptr);
};

class MyWalkStones : public ApiRequest {
 public:
  MyWalkStones() : ApiRequest("/my/walkStones") {}
  void Get(OnData<records::WalkStoneShop::PurchaseResult> onSuccess);
};

}  // namespace network::services
