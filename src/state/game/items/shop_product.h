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

// Something that is sold for real money, as the player sees it: what the store and the master data say of it.
struct ShopProduct {
  // `masterData` must be there.
  ShopProduct(masterdata::RowRef<masterdata::OpWalkStoneShopList> masterData, std::int32_t purchaseCount);

  // Texts and price.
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

// The products of a placement, of which only those of the lowest priority are shown, or of the highest.
std::vector<ShopProduct> PickGroup(const std::vector<ShopProduct>& products, std::string_view placement,
                                   bool highest = false);

// What the shops offer, in the order of their shelves.
struct ShopStock {
  std::vector<ShopProduct> sell, soldOut;
};

}  // namespace state
