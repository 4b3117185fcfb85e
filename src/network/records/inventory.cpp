#include "network/records/inventory.h"

#include "framework/records/make_shape.h"
#include "network/records/debug.h"
#include "network/request/envelope.h"

namespace framework {

using namespace network::records;
using namespace network::records::Inventory;
using namespace network::records::Responses;

template const Shape& ShapeOf<network::records::Debug::ReportRequest<BugReport>>();
template const Shape& ShapeOf<BagChangePayload>();
template const Shape& ShapeOf<ItemUse>();
template const Shape& ShapeOf<Product>();
template const Shape& ShapeOf<std::vector<ItemSelling>>();
template const Shape& ShapeOf<Resource<ExpandInventoryResult>>();
template const Shape& ShapeOf<Resource<ItemUseResult>>();

}  // namespace framework
