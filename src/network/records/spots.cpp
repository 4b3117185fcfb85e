/*
 * Emits the ShapeOf functions for check-ins, movement and stamp rallies, one for each exact type,
 * so a List and a Resource of the same record would need separate lines.
 */
#include "network/records/spots.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace framework {

using namespace network::records;
using namespace network::records::Spots;
using namespace network::records::Responses;

template const Shape& ShapeOf<Spot>();
template const Shape& ShapeOf<Resource<Speed>>();
template const Shape& ShapeOf<Resource<SpotsCheckinResponse>>();
template const Shape& ShapeOf<List<SpotsResponse>>();
template const Shape& ShapeOf<List<StampRalliesResponse>>();

}  // namespace framework
