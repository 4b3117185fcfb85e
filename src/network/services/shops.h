#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "masterdata/store/database.h"
#include "network/records/shops.h"
#include "network/services/resource.h"

namespace App::Network::Entity::WalkStoneShop {

// A line of the shop as the player sees it: what the store and the master data say of a product.
struct Product {
  // `masterData` must be there.
  Product(Data::RowRef<Data::OpWalkStoneShopList> masterData, std::int32_t purchaseCount);

  // Texts and price.
  void Setup();
  // Throws std::logic_error for a product that costs no money.
  const std::string& realMoneyPriceString() const;
  std::vector<std::int32_t> multipleFieldEfficacyIds() const;

  std::int32_t id, purchaseCount;
  std::string descriptionText, nameText;
  std::string walkStoneNum, freeWalkStoneNum;
  double purchasePrice = 0;
  std::string productType;  // "currency", "execute" or "efficacy"
  std::string currencyCode, priceString, purchasedText;
  Data::RowRef<Data::OpWalkStoneShopList> masterData;
};

}  // namespace App::Network::Entity::WalkStoneShop

namespace App::Network::Service::My {

// Sells for real money.
class MyWalkStonesShop : public ApiRequest {
 public:
  using Product = Entity::WalkStoneShop::Product;
  struct Products {
    std::vector<Product> sell, soldOut;  // in the order of the shelf
  };

  MyWalkStonesShop() : ApiRequest("/my/walkStonesShop") {}
  void Get(std::int32_t age, std::string_view placement, OnData<Products> onSuccess);
  // Reports a payment, for the server to credit. It may hear of the same receipt again.
  void Post(const Entity::WalkStoneShop::PurchaseProduct& purchaseProduct,
            OnData<Entity::WalkStoneShop::PurchaseResult> onSuccess, OnDone onRefused = nullptr);

  // What the shelves whose names begin with `placement` offer now.
  static Products FillProductDetail(
      std::string_view placement,
      const std::vector<Entity::WalkStoneShop::WalkStoneProduct>& walkStoneProductList);
};

// Sells for walk stones.
class MyBillingItemsShop : public ApiRequest {
 public:
  enum class FailureReason { None, NoInventorySpace, NoItemSpace, OutOfSaleTerm, NotEnoughWalkStone };

  MyBillingItemsShop() : ApiRequest("/my/billingItemsShop") {}
  void Get(OnValues<Entity::BillingItemShop::Product> onSuccess);
  void Post(const Entity::BillingItemShop::PurchaseProduct& purchaseProduct,
            OnData<Entity::BillingItemShop::PurchaseResult> onSuccess,
            std::function<void(FailureReason)> onFailure = nullptr);
};

class MyWalkStones : public ApiRequest {
 public:
  MyWalkStones() : ApiRequest("/my/walkStones") {}
  void Get(OnData<Entity::WalkStoneShop::PurchaseResult> onSuccess);
};

}  // namespace App::Network::Service::My
