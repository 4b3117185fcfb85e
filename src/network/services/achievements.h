#pragma once

#include <string>

#include "network/records/achievements.h"
#include "network/services/resource.h"

namespace network::services {

class MyUnlockStatuses : public ApiRequest {
 public:
  MyUnlockStatuses() : ApiRequest("/my/unlockStatuses") {}
  void Get(OnValues<records::Achievements::AchievementUnlockStatus> onSuccess);
};

// Takes the reward of one achievement.
class MyUnlockStatusesReceive : public ApiRequest {
 public:
  MyUnlockStatusesReceive() : ApiRequest("/my/unlockStatuses") {}
  void Post(const std::string& statusId, OnData<records::Achievements::ReceiveRewardResponse> onSuccess);
};

// Takes all rewards of a category.
class MyUnlockStatusesReceiveAll : public ApiRequest {
 public:
  MyUnlockStatusesReceiveAll() : ApiRequest("/my/unlockStatuses/receiveAll") {}
  void Post(std::int32_t category, OnData<records::Achievements::ReceiveAllRewardsResponse> onSuccess);
};

}  // namespace network::services
