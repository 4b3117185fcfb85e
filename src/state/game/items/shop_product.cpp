#include "state/game/items/shop_product.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/services/services.h"
#include "framework/text/numbers.h"
#include "framework/text/placeholders.h"
#include "masterdata/tables/shops.h"
#include "network/request/hooks.h"
#include "state/game/reading/reading.h"

namespace state {

using masterdata::OpWalkStoneShopList;

ShopProduct::ShopProduct(masterdata::RowRef<OpWalkStoneShopList> line, std::int32_t count)
    : id(line->id), purchaseCount(count), masterData(std::move(line)) {}

void ShopProduct::Setup() {
  const OpWalkStoneShopList& line = *masterData;
  if (const engine::StoreProduct* sold = engine::Services::Current().store->Find(line.productId)) {
    descriptionText = sold->description;
    nameText = sold->title;
    purchasePrice = sold->price;
    currencyCode = sold->currency;
    priceString = sold->priceText;
  } else {
    spdlog::warn("productId:{} not found in iapData", line.productId);
    descriptionText = ServerText(line.descriptionTextId);
    nameText = ServerText(line.nameTextId);
    purchasePrice = line.androidPriceYen;
    currencyCode.clear();
    priceString = "￥" + framework::GroupDigits(line.androidPriceYen);
  }
  productType = line.param1;
  purchasedText = framework::FillValue(network::ClientText("GEM_SHOP_EXCHANGE_SUCCESS"), 0, nameText);
  if (productType == "currency") {
    walkStoneNum = line.param2;
    freeWalkStoneNum = line.param3;
  }
}

const std::string& ShopProduct::realMoneyPriceString() const {
  if (purchasePrice <= 0) throw std::logic_error("this product costs no real money");
  return priceString;
}

std::vector<std::int32_t> ShopProduct::multipleFieldEfficacyIds() const {
  std::vector<std::int32_t> ids;
  if (productType != "efficacy") return ids;
  const std::string& list = masterData->param2;
  for (const char *at = list.data(), *end = at + list.size(); at < end; ++at) {
    std::int32_t id = 0;
    const auto [next, error] = std::from_chars(at, end, id);
    if (error == std::errc()) ids.push_back(id);
    at = std::find(next, end, ',');
  }
  return ids;
}

std::vector<ShopProduct> PickGroup(const std::vector<ShopProduct>& products, std::string_view placement,
                                   bool highest) {
  std::vector<ShopProduct> group;
  for (const ShopProduct& product : products) {
    if (product.masterData->placement != placement) continue;
    const int ahead = group.empty() ? 0 : group[0].masterData->priority - product.masterData->priority;
    if (highest ? ahead < 0 : ahead > 0) group.clear();
    if (group.empty() || ahead == 0) group.push_back(product);
  }
  return group;
}

}  // namespace state
