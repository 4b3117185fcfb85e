#include "network/records/debug.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace Fwk::Core {

using namespace App::Network::Entity;
using namespace App::Network::Entity::Debug;
using namespace App::Network::Entity::Responses;

template const Shape& ShapeOf<FreeWalkStone>();
template const Shape& ShapeOf<ItemAdding>();
template const Shape& ShapeOf<RankExp>();
template const Shape& ShapeOf<Resource<AppResource>>();

}  // namespace Fwk::Core
