#pragma once

#include "network/records/accounts.h"
#include "network/services/resource.h"
#include "save/account.h"

// From an account to a session: register, find the account's players, log one of them in. Secrets and ids
// are kept in the local save. `onUnknown` hears that the server has no such account, or no such player.
namespace network::services {

class Users : public ApiRequest {
 public:
  explicit Users(save::Account& account) : ApiRequest("/users"), account_(account) {}
  // Keeps the account's new secret.
  void RegisterAccount(OnData<records::User::Account> onSuccess);
  void GetPlayers(OnData<records::User::PlayerList> onSuccess, OnCode onUnknown = nullptr);

 private:
  save::Account& account_;
};

class Login : public ApiRequest {
 public:
  explicit Login(save::Account& account) : ApiRequest("/login"), account_(account) {}
  // `refreshUuid` begins a new session and ends that of any other device. Keeps the session's id.
  void Post(bool refreshUuid, OnData<records::User::GameUserPlayerUuidAndBlockBonus> onSuccess,
            OnCode onUnknown = nullptr);

 private:
  save::Account& account_;
};

}  // namespace network::services
