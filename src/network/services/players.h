#pragma once

#include <vector>

#include "network/records/players.h"
#include "network/services/resource.h"
#include "save/account.h"

namespace network::services {

class MyPlayer : public ApiRequest {
 public:
  MyPlayer() : ApiRequest("/my/player") {}
  void Get(OnData<records::Players::PlayerWithOtherParams> onSuccess);
  // Gets the recovery code, which stays the same until a new one is made or a year has passed.
  void GetRecoveryCode(OnData<records::Players::RecoveryCodeResponse> onSuccess);
  void PostRecoveryCode(OnData<records::Players::RecoveryCodeResponse> onSuccess);
  void Put(const records::Players::PlayerUpdating& playerUpdating,
           OnData<records::Players::PlayerWithOtherParams> onSuccess, OnDone onFailure = nullptr);
  // Returns the name that the player has chosen, until the server has answered that change.
  static std::optional<std::string> LastName();
};

enum class CreateError {
  ClientInitializationError,
  InvalidName,
  InvalidOrExpiredRecoveryCode,
  AnotherPlayerAlreadyCreated
};

// Creates a player, or takes one over by recovery code, and stores the ids in the local save.
class MyPlayers : public ApiRequest {
 public:
  explicit MyPlayers(save::Account& account) : ApiRequest("/my/players"), account_(account) {}
  void Post(const records::Players::PlayerMaking& playerMaking,
            OnData<records::Players::GameUserWithCreatedPlayer> onSuccess,
            std::function<void(CreateError)> onFailure = nullptr);

 private:
  save::Account& account_;
};

// Sets the appeals, the badges that the player shows to others.
class MyPlayerAppeals : public ApiRequest {
 public:
  MyPlayerAppeals() : ApiRequest("/my/player/appeals") {}
  void Put(std::vector<std::int32_t> appealIds, OnDone onSuccess);
  // Returns the appeals that the player has chosen, until the server has answered that change.
  static std::optional<std::vector<std::int32_t>> LastChoice();
};

// Gets the ids of all appeals (badges) from which the player can choose.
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
           OnData<records::PlayerPredecessorMigrate::PredecessorMigrateCheckResult> onSuccess,
           OnCode onFailure = nullptr);
  void Post(const std::string& playerId,
            OnData<records::PlayerPredecessorMigrate::PredecessorMigrateResult> onSuccess,
            OnDone onFailure = nullptr);
};

// Gets what happened while the player was away.
class MyResumes : public ApiRequest {
 public:
  MyResumes() : ApiRequest("/my/resumes") {}
  void Get(OnData<records::Players::ResumeResult> onSuccess);
};

class MyUsableSkins : public ApiRequest {
 public:
  MyUsableSkins() : ApiRequest("/my/usableSkins") {}
  void GetPaging(OnPage<std::int32_t> onSuccess, int pagingLimit, int pagingOffset);
};

}  // namespace network::services
