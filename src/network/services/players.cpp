#include "network/services/players.h"

#include <spdlog/spdlog.h>

#include "engine/address/address.h"
#include "framework/text/sha256.h"
#include "network/services/game_hooks.h"
#include "network/services/last_word.h"

namespace network::services {

using namespace network::NetworkError;
using namespace network::records::Players;

namespace {

constexpr char kName[] = "/my/player", kCostume[] = "costume", kAppeals[] = "/my/player/appeals";

}  // namespace

void MyPlayer::Get(OnData<PlayerWithOtherParams> onSuccess) {
  Clear();
  GetJson(WithData(std::move(onSuccess)));
}

void MyPlayer::GetRecoveryCode(OnData<RecoveryCodeResponse> onSuccess) {
  Clear();
  path_ = "/my/player/recoveryCode";
  GetJson(WithData(std::move(onSuccess)));
}

void MyPlayer::PostRecoveryCode(OnData<RecoveryCodeResponse> onSuccess) {
  Clear();
  path_ = "/my/player/recoveryCode";
  PostJson(Repeat::Harmless, {}, WithData(std::move(onSuccess)));
}

void MyPlayer::Put(const PlayerUpdating& playerUpdating, OnData<PlayerWithOtherParams> onSuccess,
                   OnDone onFailure) {
  Clear();
  PutJson(Repeat::KeptWord, playerUpdating, WithData(std::move(onSuccess)),
          {.onFailure = Refusals(onFailure, {{NOT_FOUND, 404}, {BAD_REQUEST_INVALID_PLAYER_NAME}}),
           .thing = playerUpdating.name ? kName : kCostume});
}

std::optional<std::string> MyPlayer::LastName() {
  const auto word = LastWord<PlayerUpdating>(kName);
  return word ? word->name : std::nullopt;
}

void MyPlayers::Post(const PlayerMaking& playerMaking, OnData<GameUserWithCreatedPlayer> onSuccess,
                     std::function<void(CreateError)> onFailure) {
  Clear();
  const auto keep = [=, this](const GameUserWithCreatedPlayer& created) {
    const PlayerWithUuid& player = framework::Required(created.player);
    if (playerMaking.recoveryCode) account_.RevokePlayerSecret();  // this player comes with another secret
    account_.uuid = player.uuid;
    account_.userId = player.id;
    if (account_.playerId.empty()) {
      account_.playerId = player.id;
      account_.Save();
    } else if (account_.playerId != player.id) {
      spdlog::warn("client already has user_id different from response:{} != {}", player.id,
                   account_.playerId);
      return framework::Call(onFailure, CreateError::AnotherPlayerAlreadyCreated);
    }
    if (created.badge) framework::Call(gameHooks.reflectBadgeCount, *created.badge);
    framework::Call(onSuccess, created);
  };
  // The same request has the same id, even after a restart, until a player is created and the uuid changes.
  const std::string id = framework::Sha256(
      fmt::format("{} {} {} {} {}", account_.uuid, playerMaking.name, playerMaking.skinId.value_or(0),
                  playerMaking.recoveryCode.value_or(""), playerMaking.givenUpPlayerId.value_or("")));
  PostJson(
      Repeat::ById, playerMaking, WithData<GameUserWithCreatedPlayer>(keep),
      {.onFailure = Refusals(
           onFailure,
           {{{BAD_REQUEST_INVALID_PLAYER_NAME}, CreateError::InvalidName},
            {{BAD_REQUEST_INVALID_OR_EXPIRED_RECOVERY_CODE}, CreateError::InvalidOrExpiredRecoveryCode},
            {{BAD_REQUEST_PLAYER_ALREADY_EXISTS_FOR_ACCOUNT_ID}, CreateError::AnotherPlayerAlreadyCreated}}),
       .id = id});
}

void MyPlayerAppeals::Put(std::vector<std::int32_t> appealIds, OnDone onSuccess) {
  Clear();
  PutJson(Repeat::KeptWord, Appeal{std::move(appealIds)}, WithNothing(std::move(onSuccess)),
          {.thing = kAppeals});
}

std::optional<std::vector<std::int32_t>> MyPlayerAppeals::LastChoice() {
  const auto word = LastWord<Appeal>(kAppeals);
  return word ? std::optional(word->appeals) : std::nullopt;
}

void MyAppeals::Get(OnValues<std::int32_t> onSuccess) {
  Clear();
  GetJson<List<std::int32_t>>(
      [onSuccess = std::move(onSuccess)](const std::optional<List<std::int32_t>>& reply) {
        const bool any = reply && reply->data;
        framework::Call(onSuccess, any ? reply->data->values : std::vector<std::int32_t>());
      });
}

void MyPlayerPredecessorMigrate::Get(
    const std::string& playerId,
    OnData<records::PlayerPredecessorMigrate::PredecessorMigrateCheckResult> onSuccess, OnCode onFailure) {
  Clear();
  query_ = "playerId=" + engine::Escaped(playerId);  // typed by the player, so it may contain any character
  GetJson(
      WithData(std::move(onSuccess)),
      {.onFailure = Refusals(
           onFailure, {{BAD_REQUEST_PREDECESSOR_MIGRATION_INVALID_PREDECESSOR_PLAYER_ID, 400},
                       {BAD_REQUEST_PREDECESSOR_MIGRATION_PREDECESSOR_PLAYER_NOT_FOUND, 400},
                       {BAD_REQUEST_PREDECESSOR_MIGRATION_PREDECESSOR_PLAYER_ALREADY_MIGRATED, 400},
                       {BAD_REQUEST_PREDECESSOR_MIGRATION_PREDECESSOR_PLAYER_BLOCK_PAINT_NOT_FOUND, 400}})});
}

void MyPlayerPredecessorMigrate::Post(
    const std::string& playerId,
    OnData<records::PlayerPredecessorMigrate::PredecessorMigrateResult> onSuccess, OnDone onFailure) {
  Clear();
  PostJson(Repeat::ById, records::PlayerPredecessorMigrate::PlayerUpdating{playerId},
           WithData(std::move(onSuccess)),
           {.onFailure = Refusals(
                onFailure, {{BAD_REQUEST_BLOCK_RANGE, 400}, {BAD_REQUEST_INVALID_BLOCK_STATE_CHANGE, 400}}),
            .parallel = Parallels::Force});
}

void MyResumes::Get(OnData<ResumeResult> onSuccess) {
  Clear();
  GetJson(WithData(std::move(onSuccess)));
}

void MyUsableSkins::GetPaging(OnPage<std::int32_t> onSuccess, int pagingLimit, int pagingOffset) {
  Clear();
  GetJson(WithPage(std::move(onSuccess)), {.limit = pagingLimit, .offset = pagingOffset});
}

}  // namespace network::services
