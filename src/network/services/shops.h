#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "masterdata/store/database.h"
#include "network/records/shops.h"
#include "network/services/resource.h"

namespace network::records::WalkStoneShop {

// A line of the shop as the player sees it: what the store and the master data say of a product.
struct Product {
  // `masterData` must be there.
  Product(masterdata::RowRef<masterdata::OpWalkStoneShopList> masterData, std::int32_t purchaseCount);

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
  masterdata::RowRef<masterdata::OpWalkStoneShopList> masterData;
};

}  // namespace network::records::WalkStoneShop

namespace network::services {

// Sells for real money.
class MyWalkStonesShop : public ApiRequest {
 public:
  using Product = records::WalkStoneShop::Product;
  struct Products {
    std::vector<Product> sell, soldOut;  // in the order of the shelf
  };

  MyWalkStonesShop() : ApiRequest("/my/walkStonesShop") {}
  void Get(std::int32_t age, std::string_view placement, OnData<Products> onSuccess);
  // Reports a payment, for the server to credit. It may hear of the same receipt again.
  void Post(const records::WalkStoneShop::PurchaseProduct& purchaseProduct,
            OnData<records::WalkStoneShop::PurchaseResult> onSuccess, OnDone onRefused = nullptr);

  // What the shelves whose names begin with `placement` offer now.
  static Products FillProductDetail(
      std::string_view placement,
      const std::vector<records::WalkStoneShop::WalkStoneProduct>& walkStoneProductList);
};

// Sells for walk stones.
class MyBillingItemsShop : public ApiRequest {
 public:
  enum class FailureReason { None, NoInventorySpace, NoItemSpace, OutOfSaleTerm, NotEnoughWalkStone };

  MyBillingItemsShop() : ApiRequest("/my/billingItemsShop") {}
  void Get(OnValues<records::BillingItemShop::Product> onSuccess);
  void Post(const records::BillingItemShop::PurchaseProduct& purchaseProduct,
            OnData<records::BillingItemShop::PurchaseResult> onSuccess,
            std::function<void(FailureReason)> onFailure = nullptr);
};

class MyWalkStones : public ApiRequest {
 public:
  MyWalkStones() : ApiRequest("/my/walkStones") {}
  void Get(OnData<records::WalkStoneShop::PurchaseResult> onSuccess);
};

}  // namespace network::services
