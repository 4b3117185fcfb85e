#include "network/records/achievements.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace Fwk::Core {

using namespace App::Network::Entity;
using namespace App::Network::Entity::Achievements;
using namespace App::Network::Entity::Responses;

template const Shape& ShapeOf<ReceivingAll>();
template const Shape& ShapeOf<List<AchievementUnlockStatus>>();
template const Shape& ShapeOf<Resource<ReceiveRewardResponse>>();

}  // namespace Fwk::Core
