#include "network/services/accounts.h"

#include "network/services/game_hooks.h"
#include "save/player_save.h"

namespace network::services {

using namespace network::records::User;
using save::PlayerSave;

namespace {

GetPlayersQuery SignedQuery(bool refreshUuid) {
  const save::Account& user = PlayerSave::instance().account;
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
  m_Path = "/users/registerAccount";
  const save::Account& user = PlayerSave::instance().account;
  records::User::RegisterAccount account{user.hashedAccountId(), user.accountProvider, user.idToken,
                                         save::Account::GetSecureRandomBytesAsString(32), std::nullopt};
  if (!user.playerId.empty()) account.playerId = user.playerId;
  PostJson(Repeat::Harmless, account,
           WithData<Account>([onSuccess = std::move(onSuccess)](const Account& registered) {
             PlayerSave::instance().account.SetAccountSecretKey(registered.secretKey);
             PlayerSave::instance().account.Save();
             framework::Call(onSuccess, registered);
           }));
}

void Users::GetPlayers(OnData<PlayerList> onSuccess, OnCode onUnknown) {
  Clear();
  m_Path = "/users/getPlayers";
  PostJson(Repeat::Harmless, SignedQuery(false), WithData(std::move(onSuccess)), IfUnknown(onUnknown));
}

void Login::Post(bool refreshUuid, OnData<GameUserPlayerUuidAndBlockBonus> onSuccess, OnCode onUnknown) {
  Clear();
  PostJson(Repeat::Harmless, SignedQuery(refreshUuid),
           WithData<GameUserPlayerUuidAndBlockBonus>(
               [onSuccess = std::move(onSuccess)](const GameUserPlayerUuidAndBlockBonus& reply) {
                 const GamePlayer& player = framework::Required(reply.player);
                 save::Account& user = PlayerSave::instance().account;
                 if (!player.uuid.empty()) user.uuid = player.uuid;
                 user.userId = player.id;
                 if (reply.badge) framework::Call(gameHooks.reflectBadgeCount, *reply.badge);
                 framework::Call(onSuccess, reply);
               }),
           IfUnknown(onUnknown, Parallels::Force));
}

}  // namespace network::services
