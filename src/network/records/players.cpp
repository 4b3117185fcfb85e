#include "network/records/players.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace Fwk::Core {

using namespace App::Network::Entity;
using namespace App::Network::Entity::Responses;

template const Shape& ShapeOf<PlayerPredecessorMigrate::PlayerUpdating>();
template const Shape& ShapeOf<Players::Appeal>();
template const Shape& ShapeOf<Players::PlayerMaking>();
template const Shape& ShapeOf<Players::PlayerUpdating>();
template const Shape& ShapeOf<Resource<BadgeCountResult>>();
template const Shape& ShapeOf<Resource<PlayerPredecessorMigrate::PredecessorMigrateCheckResult>>();
template const Shape& ShapeOf<Resource<PlayerPredecessorMigrate::PredecessorMigrateResult>>();
template const Shape& ShapeOf<Resource<Players::GameUserWithCreatedPlayer>>();
template const Shape& ShapeOf<Resource<Players::PlayerWithOtherParams>>();
template const Shape& ShapeOf<Resource<Players::RecoveryCodeResponse>>();
template const Shape& ShapeOf<Resource<Players::ResumeResult>>();

}  // namespace Fwk::Core
