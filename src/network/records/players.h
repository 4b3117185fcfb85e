#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "framework/clock/time_manager.h"
#include "network/records/accounts.h"

// What the server knows about the player.
namespace network::records::Players {

struct PlayerWithOtherParams {
  std::optional<Player> player;
  std::optional<std::vector<FieldEfficacy>> fieldEfficacies;
  std::vector<std::string> experiments;           // features that are on for this player
  std::optional<std::int64_t> todayMoveDistance;  // metres
};
BOOST_DESCRIBE_STRUCT(PlayerWithOtherParams, (), (player, fieldEfficacies, experiments, todayMoveDistance))

struct RecoveryCodeResponse {
  std::string code;  // lets another device take over the player
  std::int64_t validUntilMsec = 0;

  framework::DateTime validUntil() const {
    return framework::TimeManager::UnixTimeToDate(validUntilMsec / 1000);
  }
};
BOOST_DESCRIBE_STRUCT(RecoveryCodeResponse, (), (code, validUntilMsec))

// A change of the player's data. Absent members stay as they are.
struct PlayerUpdating {
  std::string id;
  std::optional<std::string> name;
  std::optional<std::int32_t> skinId;
  std::int8_t sex = 0;
};
BOOST_DESCRIBE_STRUCT(PlayerUpdating, (), (id, name, skinId, sex))

struct PlayerMaking {
  std::string name;
  std::optional<std::int32_t> skinId;
  std::string accountId, accountProviderId, secretKey, nonce, signature;
  std::optional<std::string> recoveryCode;
  std::optional<std::string> givenUpPlayerId{};  // the account's current player, to be replaced
};
BOOST_DESCRIBE_STRUCT(PlayerMaking, (),
                      (name, skinId, accountId, accountProviderId, secretKey, nonce, signature, recoveryCode,
                       givenUpPlayerId))

struct PlayerWithUuid : Player {
  std::string uuid;
};
BOOST_DESCRIBE_STRUCT(PlayerWithUuid, (Player), (uuid))

struct GameUserWithCreatedPlayer {
  std::optional<User::User> user;
  std::optional<PlayerWithUuid> player;
  std::optional<std::vector<FieldEfficacy>> fieldEfficacies;
  std::string secretKey;  // set for a player taken over from another device
  std::optional<BadgeCountResult> badge;
};
BOOST_DESCRIBE_STRUCT(GameUserWithCreatedPlayer, (), (user, player, fieldEfficacies, secretKey, badge))

struct Appeal {
  std::vector<std::int32_t> appeals;
};
BOOST_DESCRIBE_STRUCT(Appeal, (), (appeals))

struct ResumeResult {
  bool isDummy = false;
  std::vector<MyMessageBox> messageBoxes;
};
BOOST_DESCRIBE_STRUCT(ResumeResult, (), (isDummy, messageBoxes))

}  // namespace network::records::Players

// A player of the earlier game, whose progress can be taken over.
namespace network::records::PlayerPredecessorMigrate {

struct PlayerUpdating {
  std::string playerId;
};
BOOST_DESCRIBE_STRUCT(PlayerUpdating, (), (playerId))

struct PredecessorMigrateCheckResult {
  std::string playerId, name;
  std::int32_t blockPercent = 0;
};
BOOST_DESCRIBE_STRUCT(PredecessorMigrateCheckResult, (), (playerId, name, blockPercent))

struct PredecessorMigrateResult {
  std::string playerId, secretKey;  // identity to be used from now on
};
BOOST_DESCRIBE_STRUCT(PredecessorMigrateResult, (), (playerId, secretKey))

}  // namespace network::records::PlayerPredecessorMigrate
