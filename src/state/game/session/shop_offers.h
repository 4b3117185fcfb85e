#pragma once

#include <cstdint>
#include <vector>

#include "state/game/session/session_context.h"

namespace network::records::WalkStoneShop {
struct Product;
}

namespace state {

// The products on the shelves of the shops, and whether the player has seen them.
class ShopOffers {
 public:
  enum class ReflectType { Home, WalkStoneShop, ConvenientFunction };  // the screen that asked

  explicit ShopOffers(SessionContext& session) : m_Session(session) {}

  bool CheckWalkStoneShopBadge() const;  // something new
  bool CheckConvenientFunctionBadge() const;

  void Reflect(ReflectType type, const std::vector<network::records::WalkStoneShop::Product>& products);

 private:
  SessionContext& m_Session;
  std::vector<std::int32_t> m_WalkStoneShopList, m_ConvenientFunctionList;
};

}  // namespace state
