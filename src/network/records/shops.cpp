#include "network/records/shops.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace Fwk::Core {

using namespace App::Network::Entity;
using namespace App::Network::Entity::Responses;

template const Shape& ShapeOf<BillingItemShop::PurchaseProduct>();
template const Shape& ShapeOf<WalkStoneShop::PurchaseProduct>();
template const Shape& ShapeOf<List<BillingItemShop::Product>>();
template const Shape& ShapeOf<Resource<BillingItemShop::PurchaseResult>>();
template const Shape& ShapeOf<Resource<WalkStoneShop::PurchaseResult>>();
template const Shape& ShapeOf<List<WalkStoneShop::WalkStoneProduct>>();

}  // namespace Fwk::Core
