#include "network/records/debug.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace framework {

using namespace network::records;
using namespace network::records::Debug;
using namespace network::records::Responses;

template const Shape& ShapeOf<FreeWalkStone>();
template const Shape& ShapeOf<ItemAdding>();
template const Shape& ShapeOf<RankExp>();
template const Shape& ShapeOf<Resource<AppResource>>();

}  // namespace framework
