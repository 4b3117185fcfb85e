#include "network/records/inventory.h"

#include "framework/records/make_shape.h"
#include "network/records/debug.h"
#include "network/request/envelope.h"

namespace Fwk::Core {

using namespace App::Network::Entity;
using namespace App::Network::Entity::Inventory;
using namespace App::Network::Entity::Responses;

template const Shape& ShapeOf<Debug::ReportRequest<BugReport>>();
template const Shape& ShapeOf<BagChangePayload>();
template const Shape& ShapeOf<Product>();
template const Shape& ShapeOf<std::vector<ItemSelling>>();
template const Shape& ShapeOf<Resource<ExpandInventoryResult>>();
template const Shape& ShapeOf<Resource<ItemUseResult>>();

}  // namespace Fwk::Core
