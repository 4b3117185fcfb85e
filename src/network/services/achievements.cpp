#include "network/services/achievements.h"

namespace network::services {

using namespace network::records::Achievements;

void MyUnlockStatuses::Get(OnValues<AchievementUnlockStatus> onSuccess) {
  Clear();
  GetJson(WithValues(std::move(onSuccess)));
}

void MyUnlockStatusesReceive::Post(const std::string& statusId, OnData<ReceiveRewardResponse> onSuccess) {
  Clear();
  resource_ = statusId + "/receive";
  PostJson(Repeat::ById, {}, WithData(std::move(onSuccess)));
}

void MyUnlockStatusesReceiveAll::Post(std::int32_t category, OnData<ReceiveAllRewardsResponse> onSuccess) {
  Clear();
  PostJson(Repeat::ById, ReceivingAll{category}, WithData(std::move(onSuccess)));
}

}  // namespace network::services
