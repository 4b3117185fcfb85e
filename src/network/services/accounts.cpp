#include "network/services/accounts.h"

#include "network/services/game_hooks.h"

namespace network::services {

using namespace network::records::User;

namespace {

GetPlayersQuery SignedQuery(const save::Account& user, bool refreshUuid) {
  GetPlayersQuery query{user.hashedAccountId(), user.accountProvider, "", "", refreshUuid};
  query.signature = user.AccountSignature(query.nonce);
  return query;
}

SendOptions IfUnknown(const OnCode& onUnknown, Parallels parallel = Parallels::None) {
  if (onUnknown == nullptr) return {.parallel = parallel};
  return {.onFailure =
              Refusals(onUnknown, {{NetworkError::UNAUTHORIZED, 401}, {NetworkError::NOT_FOUND_PLAYER, 404}}),
          .parallel = parallel};
}

}  // namespace

void Users::RegisterAccount(OnData<Account> onSuccess) {
  Clear();
  path_ = "/users/registerAccount";
  records::User::RegisterAccount account{account_.hashedAccountId(), account_.accountProvider,
                                         account_.idToken, save::Account::GetSecureRandomBytesAsString(32),
                                         std::nullopt};
  if (!account_.playerId.empty()) account.playerId = account_.playerId;
  PostJson(Repeat::Harmless, account,
           WithData<Account>([this, onSuccess = std::move(onSuccess)](const Account& registered) {
             account_.RevokeAccountSecret();  // the server accepts only the latest secret
             account_.SetAccountSecretKey(registered.secretKey);
             account_.Save();
             framework::Call(onSuccess, registered);
           }));
}

void Users::GetPlayers(OnData<PlayerList> onSuccess, OnCode onUnknown) {
  Clear();
  path_ = "/users/getPlayers";
  PostJson(Repeat::Harmless, SignedQuery(account_, false), WithData(std::move(onSuccess)),
           IfUnknown(onUnknown));
}

void Login::Post(bool refreshUuid, OnData<GameUserPlayerUuidAndBlockBonus> onSuccess, OnCode onUnknown) {
  Clear();
  PostJson(Repeat::Harmless, SignedQuery(account_, refreshUuid),
           WithData<GameUserPlayerUuidAndBlockBonus>(
               [this, onSuccess = std::move(onSuccess)](const GameUserPlayerUuidAndBlockBonus& reply) {
                 const GamePlayer& player = framework::Required(reply.player);
                 if (!player.uuid.empty()) account_.uuid = player.uuid;
                 account_.userId = player.id;
                 if (reply.badge) framework::Call(gameHooks.reflectBadgeCount, *reply.badge);
                 framework::Call(onSuccess, reply);
               }),
           IfUnknown(onUnknown, Parallels::Force));
}

}  // namespace network::services
