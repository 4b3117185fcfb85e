/*
 * Emits the ShapeOf functions for both shops, the one for real money and the one for walk stones.
 */
#include "network/records/shops.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace framework {

using namespace network::records;
using namespace network::records::Responses;

// Both shops declare PurchaseProduct, PurchaseResult and PlayerUpdates, so the names stay fully
// qualified; importing both namespaces would make them ambiguous.
template const Shape& ShapeOf<network::records::BillingItemShop::PurchaseProduct>();
template const Shape& ShapeOf<network::records::WalkStoneShop::PurchaseProduct>();
template const Shape& ShapeOf<List<network::records::BillingItemShop::Product>>();
template const Shape& ShapeOf<Resource<network::records::BillingItemShop::PurchaseResult>>();
template const Shape& ShapeOf<Resource<network::records::WalkStoneShop::PurchaseResult>>();
template const Shape& ShapeOf<List<network::records::WalkStoneShop::WalkStoneProduct>>();

}  // namespace framework
