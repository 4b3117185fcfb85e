/*
 * Emits the ShapeOf functions for replies that need no record of their own: plain replies, errors
 * and lists or pages of numbers.
 */
#include "network/request/envelope.h"

#include "framework/records/make_shape.h"

namespace framework {

using namespace network::records;
using namespace network::records::Responses;

template const Shape& ShapeOf<ApiResponse>();
template const Shape& ShapeOf<ErrorResponse>();
template const Shape& ShapeOf<std::vector<std::int32_t>>();
template const Shape& ShapeOf<Paging<std::int32_t>>();
template const Shape& ShapeOf<List<std::int32_t>>();

}  // namespace framework
