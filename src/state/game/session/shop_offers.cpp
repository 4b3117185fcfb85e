#include "state/game/session/shop_offers.h"

#include "network/services/shops.h"
#include "save/player_save.h"

namespace state {
namespace {

using Products = std::vector<network::records::WalkStoneShop::Product>;

// Of each shelf those of the smallest priority number.
std::vector<std::int32_t> OnShelves(const Products& products, std::initializer_list<const char*> placements) {
  std::vector<std::int32_t> ids;
  for (const char* placement : placements) {
    std::vector<const Products::value_type*> shelf;
    for (const auto& product : products) {
      if (product.masterData->placement != placement) continue;
      if (!shelf.empty() && product.masterData->priority > shelf[0]->masterData->priority) continue;
      if (!shelf.empty() && product.masterData->priority < shelf[0]->masterData->priority) shelf.clear();
      shelf.push_back(&product);
    }
    for (const auto* product : shelf) ids.push_back(product->id);
  }
  return ids;
}

}  // namespace

bool ShopOffers::CheckWalkStoneShopBadge() const {
  return m_Session.save.progress.CheckWalkStoneShopSaleList(m_WalkStoneShopList);
}
bool ShopOffers::CheckConvenientFunctionBadge() const {
  return m_Session.save.progress.CheckConvenientFunctionSaleList(m_ConvenientFunctionList);
}

void ShopOffers::Reflect(ReflectType type, const Products& products) {
  if (!m_Session.isEnabled) return;
  m_WalkStoneShopList = OnShelves(products, {"shop_special", "shop_walkstone"});
  m_ConvenientFunctionList =
      OnShelves(products, {"convenient_function_autopaint", "convenient_function_paint_reserved"});
  if (type == ReflectType::WalkStoneShop)
    m_Session.save.progress.SetWalkStoneShopSaleList(m_WalkStoneShopList);
  if (type == ReflectType::ConvenientFunction)
    m_Session.save.progress.SetConvenientFunctionSaleList(m_ConvenientFunctionList);
}

}  // namespace state
