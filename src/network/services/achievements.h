#pragma once

#include <string>

#include "network/records/achievements.h"
#include "network/services/resource.h"

namespace App::Network::Service::My {

class MyUnlockStatuses : public ApiRequest {
 public:
  MyUnlockStatuses() : ApiRequest("/my/unlockStatuses") {}
  void Get(OnValues<Entity::Achievements::AchievementUnlockStatus> onSuccess);
};

// Takes the reward of one achievement.
class MyUnlockStatusesReceive : public ApiRequest {
 public:
  MyUnlockStatusesReceive() : ApiRequest("/my/unlockStatuses") {}
  void Post(const std::string& recieveId, OnData<Entity::Achievements::ReceiveRewardResponse> onSuccess);
};

// Takes all rewards of a category.
class MyUnlockStatusesReceiveAll : public ApiRequest {
 public:
  MyUnlockStatusesReceiveAll() : ApiRequest("/my/unlockStatuses/receiveAll") {}
  void Post(std::int32_t category, OnData<Entity::Achievements::ReceiveAllRewardsResponse> onSuccess);
};

}  // namespace App::Network::Service::My
