#include "network/records/inbox.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace Fwk::Core {

using namespace App::Network::Entity;
using namespace App::Network::Entity::Responses;

template const Shape& ShapeOf<PresentBoxes::BatchFinish>();
template const Shape& ShapeOf<PresentBoxes::BatchPaintCompleteBonus>();
template const Shape& ShapeOf<ReceiveRequest>();
template const Shape& ShapeOf<Resource<MessageBoxes::ReceiveResult>>();
template const Shape& ShapeOf<Paging<MyMessageBox>>();
template const Shape& ShapeOf<Paging<PresentBoxes::PresentBoxAndIsNew>>();
template const Shape& ShapeOf<Resource<PresentBoxes::ReceiveResult>>();

}  // namespace Fwk::Core
