#include "network/records/accounts.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace Fwk::Core {

using namespace App::Network::Entity;
using namespace App::Network::Entity::User;
using namespace App::Network::Entity::Responses;

template const Shape& ShapeOf<GetPlayersQuery>();
template const Shape& ShapeOf<RegisterAccount>();
template const Shape& ShapeOf<Resource<Account>>();
template const Shape& ShapeOf<Resource<GameUserPlayerUuidAndBlockBonus>>();
template const Shape& ShapeOf<Resource<PlayerList>>();

}  // namespace Fwk::Core
