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
  m_Path = "/users/registerAccount";
  records::User::RegisterAccount account{m_Account.hashedAccountId(), m_Account.accountProvider,
                                         m_Account.idToken, save::Account::GetSecureRandomBytesAsString(32),
                                         std::nullopt};
  if (!m_Account.playerId.empty()) account.playerId = m_Account.playerId;
  PostJson(Repeat::Harmless, account,
           WithData<Account>([this, onSuccess = std::move(onSuccess)](const Account& registered) {
             m_Account.RevokeAccountSecret();  // the server takes only the latest
             m_Account.SetAccountSecretKey(registered.secretKey);
             m_Account.Save();
             framework::Call(onSuccess, registered);
           }));
}

void Users::GetPlayers(OnData<PlayerList> onSuccess, OnCode onUnknown) {
  Clear();
  m_Path = "/users/getPlayers";
  PostJson(Repeat::Harmless, SignedQuery(m_Account, false), WithData(std::move(onSuccess)),
           IfUnknown(onUnknown));
}

void Login::Post(bool refreshUuid, OnData<GameUserPlayerUuidAndBlockBonus> onSuccess, OnCode onUnknown) {
  Clear();
  PostJson(Repeat::Harmless, SignedQuery(m_Account, refreshUuid),
           WithData<GameUserPlayerUuidAndBlockBonus>(
               [this, onSuccess = std::move(onSuccess)](const GameUserPlayerUuidAndBlockBonus& reply) {
                 const GamePlayer& player = framework::Required(reply.player);
                 if (!player.uuid.empty()) m_Account.uuid = player.uuid;
                 m_Account.userId = player.id;
                 if (reply.badge) framework::Call(gameHooks.reflectBadgeCount, *reply.badge);
                 framework::Call(onSuccess, reply);
               }),
           IfUnknown(onUnknown, Parallels::Force));
}

}  // namespace network::services
