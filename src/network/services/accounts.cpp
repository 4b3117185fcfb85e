#include "network/services/accounts.h"

#include "network/services/game_hooks.h"
#include "save/user_data.h"

namespace network::services {

using namespace network::records::User;
using save::UserData;

namespace {

GetPlayersQuery SignedQuery(bool refreshUuid) {
  const UserData& user = UserData::instance();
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
  const UserData& user = UserData::instance();
  records::User::RegisterAccount account{user.hashedAccountId(), user.accountProvider, user.idToken,
                                         UserData::GetSecureRandomBytesAsString(32), std::nullopt};
  if (!user.playerId.empty()) account.playerId = user.playerId;
  PostJson(Repeat::Harmless, account,
           WithData<Account>([onSuccess = std::move(onSuccess)](const Account& registered) {
             UserData::instance().SetAccountSecretKey(registered.secretKey);
             UserData::instance().Save();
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
                 UserData& user = UserData::instance();
                 if (!player.uuid.empty()) user.uuid = player.uuid;
                 user.userId = player.id;
                 if (reply.badge) framework::Call(gameHooks.reflectBadgeCount, *reply.badge);
                 framework::Call(onSuccess, reply);
               }),
           IfUnknown(onUnknown, Parallels::Force));
}

}  // namespace network::services
