// The shelves of the shop for real money: the master data say what is offered, the server how often the
// player has bought it, the store what it costs.
#include <spdlog/spdlog.h>

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/services/services.h"
#include "framework/clock/time_manager.h"
#include "framework/text/placeholders.h"
#include "network/request/hooks.h"
#include "network/services/game_hooks.h"
#include "network/services/shops.h"

namespace network {
namespace {

using masterdata::OpWalkStoneShopList;
using records::WalkStoneShop::Product;

std::string ServerText(std::int32_t id) {
  return framework::CallOr(services::gameHooks.serverText, std::to_string(id), id);
}

bool IsOffered(const OpWalkStoneShopList& line, std::string_view placement, std::int32_t now) {
  return line.placement.starts_with(placement) && (line.saleStart == 0 || line.saleStart <= now) &&
         (line.saleEnd == 0 || now <= line.saleEnd);
}

// One place on a shelf is for one product: that of the lowest priority.
void Put(std::vector<Product>& shelf, Product product) {
  const OpWalkStoneShopList& line = *product.masterData;
  const auto other = std::find_if(shelf.begin(), shelf.end(), [&](const Product& p) {
    return p.masterData->placement == line.placement && p.masterData->sortNum == line.sortNum &&
           p.masterData->priority > line.priority;
  });
  if (other != shelf.end()) {
    *other = std::move(product);
  } else {
    shelf.push_back(std::move(product));
  }
}

}  // namespace

Product::Product(masterdata::RowRef<OpWalkStoneShopList> line, std::int32_t count)
    : id(line->id), purchaseCount(count), masterData(std::move(line)) {}

void Product::Setup() {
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
    priceString = fmt::format("￥{}", line.androidPriceYen);
  }
  productType = line.param1;
  purchasedText = framework::FillValue(ClientText("GEM_SHOP_EXCHANGE_SUCCESS"), 0, nameText);
  if (productType == "currency") {
    walkStoneNum = line.param2;
    freeWalkStoneNum = line.param3;
  }
}

const std::string& Product::realMoneyPriceString() const {
  if (purchasePrice <= 0) throw std::logic_error("this product does not real money product");
  return priceString;
}

std::vector<std::int32_t> Product::multipleFieldEfficacyIds() const {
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

services::MyWalkStonesShop::Products services::MyWalkStonesShop::FillProductDetail(
    std::string_view placement,
    const std::vector<records::WalkStoneShop::WalkStoneProduct>& walkStoneProductList) {
  Products products;
  const std::int32_t now = engine::Ref(framework::TimeManager::instance())->GetUnixTime();
  for (const auto& line : engine::Ref(masterdata::Database::instance())->opWalkStoneShopListDictionary()) {
    if (!IsOffered(line, placement, now)) continue;
    const auto bought = std::find_if(walkStoneProductList.begin(), walkStoneProductList.end(),
                                     [&](const auto& product) { return product.id == line.id; });
    const std::int32_t count = bought == walkStoneProductList.end() ? 0 : bought->purchaseCount;
    const bool isSoldOut = line.purchaseLimitNum != 0 && count >= line.purchaseLimitNum;
    Put(isSoldOut ? products.soldOut : products.sell,
        Product(masterdata::Database::instance()->GetOpWalkStoneShopList(line.id), count));
  }
  for (auto* shelf : {&products.sell, &products.soldOut}) {
    for (Product& product : *shelf) product.Setup();
    std::stable_sort(shelf->begin(), shelf->end(), [](const Product& a, const Product& b) {
      return a.masterData->sortNum < b.masterData->sortNum;
    });
  }
  return products;
}

}  // namespace network
