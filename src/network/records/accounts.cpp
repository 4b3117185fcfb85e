#include "network/records/accounts.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace framework {

using namespace network::records;
using namespace network::records::User;
using namespace network::records::Responses;

template const Shape& ShapeOf<GetPlayersQuery>();
template const Shape& ShapeOf<RegisterAccount>();
template const Shape& ShapeOf<Resource<Account>>();
template const Shape& ShapeOf<Resource<GameUserPlayerUuidAndBlockBonus>>();
template const Shape& ShapeOf<Resource<PlayerList>>();

}  // namespace framework
