#pragma once

#include <vector>

#include "network/records/players.h"
#include "network/services/resource.h"

namespace App::Network::Service::My {

class MyPlayer : public ApiRequest {
 public:
  MyPlayer() : ApiRequest("/my/player") {}
  void Get(OnData<Entity::Players::PlayerWithOtherParams> onSuccess);
  void GetRecoveryCode(OnData<Entity::Players::RecoveryCodeResponse> onSuccess);
  void Put(const Entity::Players::PlayerUpdating& playerUpdating,
           OnData<Entity::Players::PlayerWithOtherParams> onSuccess, OnDone onFailure = nullptr);
};

// Creates a player, or takes one over by its code, and keeps their ids in the local save.
class MyPlayers : public ApiRequest {
 public:
  enum class CreateError {
    ClientInitializationError,
    InvalidName,
    InvalidOrExpiredRecoveryCode,
    AnotherPlayerAlreadyCreated
  };

  MyPlayers() : ApiRequest("/my/players") {}
  void Post(const Entity::Players::PlayerMaking& playerMaking,
            OnData<Entity::Players::GameUserWithCreatedPlayer> onSuccess,
            std::function<void(CreateError)> onFailure = nullptr);
};

// The appeals that the player shows to others.
class MyPlayerAppeals : public ApiRequest {
 public:
  MyPlayerAppeals() : ApiRequest("/my/player/appeals") {}
  void Put(std::vector<std::int32_t> appealIds, OnDone onSuccess);
};

// All appeals to choose from.
class MyAppeals : public ApiRequest {
 public:
  MyAppeals() : ApiRequest("/my/appeals") {}
  void Get(OnValues<std::int32_t> onSuccess);
};

// Takes over a player of the earlier game.
class MyPlayerPredecessorMigrate : public ApiRequest {
 public:
  MyPlayerPredecessorMigrate() : ApiRequest("/my/player/orvelMigrate") {}
  void Get(const std::string& playerId,
           OnData<Entity::PlayerPredecessorMigrate::PredecessorMigrateCheckResult> onSuccess,
           OnCode onFailure = nullptr);
  void Post(const std::string& playerId,
            OnData<Entity::PlayerPredecessorMigrate::PredecessorMigrateResult> onSuccess,
            OnDone onFailure = nullptr);
};

// What happened while the player was away.
class MyResumes : public ApiRequest {
 public:
  MyResumes() : ApiRequest("/my/resumes") {}
  void Get(OnData<Entity::Players::ResumeResult> onSuccess);
};

class MyUsableSkins : public ApiRequest {
 public:
  MyUsableSkins() : ApiRequest("/my/usableSkins") {}
  void GetPaging(OnPage<std::int32_t> onSuccess, int pagingLimit, int pagingOffset);
};

}  // namespace App::Network::Service::My
