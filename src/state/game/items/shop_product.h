#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "masterdata/store/table.h"

namespace masterdata {
struct OpWalkStoneShopList;
}

namespace state {

// A product that is sold for real money, as the player sees it, with data from the store and the master data.
struct ShopProduct {
  // `masterData` must not be null.
  ShopProduct(masterdata::RowRef<masterdata::OpWalkStoneShopList> masterData, std::int32_t purchaseCount);

  // Fills in the texts and the price, from the store if it lists the product.
  void Setup();
  // Throws std::logic_error for a product that costs no money.
  const std::string& realMoneyPriceString() const;
  std::vector<std::int32_t> multipleFieldEfficacyIds() const;

  std::int32_t id, purchaseCount, keptCount = 0;
  std::string descriptionText, nameText;
  std::string walkStoneNum, freeWalkStoneNum;
  double purchasePrice = 0;
  std::string productType;  // "currency", "execute" or "efficacy"
  std::string currencyCode, priceString, purchasedText;
  masterdata::RowRef<masterdata::OpWalkStoneShopList> masterData;
};

// Returns the products of a placement that have the lowest priority there, or the highest.
std::vector<ShopProduct> PickGroup(const std::vector<ShopProduct>& products, std::string_view placement,
                                   bool highest = false);

// The products of the shops, in the order of their shelves.
struct ShopStock {
  std::vector<ShopProduct> sell, soldOut;
};

}  // namespace state
