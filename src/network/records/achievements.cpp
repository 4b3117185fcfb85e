#include "network/records/achievements.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace framework {

using namespace network::records;
using namespace network::records::Achievements;
using namespace network::records::Responses;

template const Shape& ShapeOf<ReceivingAll>();
template const Shape& ShapeOf<List<AchievementUnlockStatus>>();
template const Shape& ShapeOf<Resource<ReceiveRewardResponse>>();

}  // namespace framework
