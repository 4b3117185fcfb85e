#include "network/records/inbox.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace framework {

using namespace network::records;
using namespace network::records::Responses;

template const Shape& ShapeOf<network::records::PresentBoxes::BatchFinish>();
template const Shape& ShapeOf<network::records::PresentBoxes::BatchPaintCompleteBonus>();
template const Shape& ShapeOf<ReceiveRequest>();
template const Shape& ShapeOf<Resource<network::records::MessageBoxes::ReceiveResult>>();
template const Shape& ShapeOf<Paging<MyMessageBox>>();
template const Shape& ShapeOf<Paging<network::records::PresentBoxes::PresentBoxAndIsNew>>();
template const Shape& ShapeOf<Resource<network::records::PresentBoxes::ReceiveResult>>();

}  // namespace framework
