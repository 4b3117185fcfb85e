#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/request/shared_records.h"

// Accounts, their players, and the session of a player.
namespace network::records::User {

struct RegisterAccount {
  std::string hashedAccountId, accountProviderId;
  std::string token;  // comes from the account provider, and proves the player's identity
  std::string secretKey;
  std::optional<std::string> playerId;
};
BOOST_DESCRIBE_STRUCT(RegisterAccount, (), (hashedAccountId, accountProviderId, token, secretKey, playerId))

struct Account {
  std::int32_t id = 0;
  std::string hashedAccountId, accountProviderId;
  std::string secretKey;  // proves the ownership of the account in later requests
};
BOOST_DESCRIBE_STRUCT(Account, (), (id, hashedAccountId, accountProviderId, secretKey))

struct GetPlayersQuery {
  std::string hashedAccountId, accountProviderId, nonce, signature;
  bool refreshUuid = false;
};
BOOST_DESCRIBE_STRUCT(GetPlayersQuery, (),
                      (hashedAccountId, accountProviderId, nonce, signature, refreshUuid))

struct ExistingPlayer {
  std::string id, secretKey, description;
  std::int64_t createAtMsec = 0;
};
BOOST_DESCRIBE_STRUCT(ExistingPlayer, (), (id, secretKey, description, createAtMsec))

struct PlayerList {
  std::vector<ExistingPlayer> players;
};
BOOST_DESCRIBE_STRUCT(PlayerList, (), (players))

struct User {
  std::string id;
};
BOOST_DESCRIBE_STRUCT(User, (), (id))

struct GamePlayer {
  std::string id;
  std::string uuid;  // identifies the session
};
BOOST_DESCRIBE_STRUCT(GamePlayer, (), (id, uuid))

struct GameUserPlayerUuidAndBlockBonus {
  std::optional<GamePlayer> player;
  std::vector<BlockBonus> blockBonuses;
  std::optional<BadgeCountResult> badge;
};
BOOST_DESCRIBE_STRUCT(GameUserPlayerUuidAndBlockBonus, (), (player, blockBonuses, badge))

}  // namespace network::records::User
