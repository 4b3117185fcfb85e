#include "network/records/spots.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace Fwk::Core {

using namespace App::Network::Entity;
using namespace App::Network::Entity::Spots;
using namespace App::Network::Entity::Responses;

template const Shape& ShapeOf<Spot>();
template const Shape& ShapeOf<Resource<Speed>>();
template const Shape& ShapeOf<Resource<SpotsCheckinResponse>>();
template const Shape& ShapeOf<List<SpotsResponse>>();
template const Shape& ShapeOf<List<StampRalliesResponse>>();

}  // namespace Fwk::Core
