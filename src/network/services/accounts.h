#pragma once

#include "network/records/accounts.h"
#include "network/services/resource.h"
#include "save/account.h"

// The steps from an account to a session: registering the account, finding its players, and logging one of
// them in. Secrets and ids are stored in the local save. `onUnknown` is called if the server doesn't know the
// account or the player.
namespace network::services {

class Users : public ApiRequest {
 public:
  explicit Users(save::Account& account) : ApiRequest("/users"), account_(account) {}
  // Registers the account, and saves its new secret.
  void RegisterAccount(OnData<records::User::Account> onSuccess);
  void GetPlayers(OnData<records::User::PlayerList> onSuccess, OnCode onUnknown = nullptr);

 private:
  save::Account& account_;
};

class Login : public ApiRequest {
 public:
  explicit Login(save::Account& account) : ApiRequest("/login"), account_(account) {}
  // Logs the player in, and saves the session's id. `refreshUuid` begins a new session, which ends the
  // session of any other device.
  void Post(bool refreshUuid, OnData<records::User::GameUserPlayerUuidAndBlockBonus> onSuccess,
            OnCode onUnknown = nullptr);

 private:
  save::Account& account_;
};

}  // namespace network::services
