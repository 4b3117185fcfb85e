#include "network/records/blocks.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace framework {

using namespace network::records;
using namespace network::records::Block;
using namespace network::records::Responses;

template const Shape& ShapeOf<BackgroundVisitPoint>();
template const Shape& ShapeOf<BlockIds>();
template const Shape& ShapeOf<RangePaintUpdating>();
template const Shape& ShapeOf<PutBackgroudVisitBody>();
template const Shape& ShapeOf<StateChangingsResponse>();
template const Shape& ShapeOf<StateUpdating>();
template const Shape& ShapeOf<StateUpdatingWithOtherParams>();
template const Shape& ShapeOf<StateUpdatingsWithTapLocation>();
template const Shape& ShapeOf<FieldEfficacy>();
template const Shape& ShapeOf<Resource<BackGroundVisitResponse>>();
template const Shape& ShapeOf<Resource<BlockPercentsAndBlockBonus>>();
template const Shape& ShapeOf<Resource<RangePaintOffer>>();
template const Shape& ShapeOf<Resource<RangePaintResponse>>();
template const Shape& ShapeOf<Resource<ReservedCountResponse>>();
template const Shape& ShapeOf<Resource<StateChangingsResponse>>();
template const Shape& ShapeOf<Resource<StateRandomResponse>>();
template const Shape& ShapeOf<List<StateResponse>>();

}  // namespace framework
