// Requests of GameWork that concern the player as a whole.
#include "framework/objects/call.h"
#include "framework/records/required.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/shops.h"
#include "network/records/players.h"
#include "network/records/shops.h"
#include "network/services/inventory.h"
#include "network/services/players.h"
#include "network/services/shops.h"
#include "save/account.h"
#include "save/player_save.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/bag.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/notes.h"
#include "state/game/session/today.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"

namespace state {

using framework::Call;
using std::make_shared;
using namespace network::services;
namespace records = network::records;

// ---- The player

void GameWork::Reflect(const records::Players::PlayerWithOtherParams& reply) {
  if (reply.player) ReflectPlayer(*reply.player);
  if (reply.todayMoveDistance) today().SetMoveDistance(*reply.todayMoveDistance);
  efficacies().Reflect(reply.fieldEfficacies);
  bag().Follow(reply.experiments);
}

void GameWork::GetPlayer(OnDone onSuccess) {
  make_shared<MyPlayer>()->Get([this, onSuccess = std::move(onSuccess)](const auto& reply) {
    framework::Required(reply.player);  // if the player is missing, the request is repeated
    Reflect(reply);
    Call(onSuccess);
    onRefreshed.Raise();
  });
}

// Sends only what is to change, because a name that arrives late must not undo a change of costume.
void GameWork::ChangePlayer(std::optional<std::string> name, std::optional<std::int32_t> skinId,
                            OnDone onSuccess, OnDone onFailure) {
  make_shared<MyPlayer>()->Put(
      {playerWork()->uniqId, std::move(name), skinId, 1},
      [this, onSuccess = std::move(onSuccess)](const auto& reply) {
        Reflect(reply);
        Call(onSuccess);
      },
      std::move(onFailure));
}

void GameWork::CreatePlayer(const std::string& name, std::optional<std::int32_t> skinId,
                            const std::string& recoveryCode,
                            std::function<void(const std::string& playerId)> onSuccess,
                            std::function<void(CreateError)> onFailure, bool givesUpPlayer) {
  save::Account& account = save_.account;
  records::Players::PlayerMaking making;
  making.name = name;
  making.skinId = skinId;
  making.accountId = account.hashedAccountId();
  making.accountProviderId = account.accountProvider;
  making.secretKey = save::Account::GetSecureRandomBytesAsString(16);
  making.signature = account.AccountSignature(making.nonce);
  if (!recoveryCode.empty()) making.recoveryCode = recoveryCode;
  if (givesUpPlayer) making.givenUpPlayerId = account.playerId;
  account.Save();  // with the name, in case the game restarts before there is an answer
  make_shared<MyPlayers>(account)->Post(
      making,
      [=, this, secretKey = making.secretKey](const records::Players::GameUserWithCreatedPlayer& reply) {
        const std::string& secret = reply.secretKey.empty() ? secretKey : reply.secretKey;
        if (secret.empty()) return Call(onFailure, CreateError::ClientInitializationError);
        save_.account.SetSecretKey(secret);
        if (recoveryCode.empty()) save_.account.lostPlayerId.clear();  // the title has offered a way back
        save_.account.Save();
        const auto& player = framework::Required(reply.player);
        if (recoveryCode.empty()) {  // after a take-over, the game restarts
          ReflectPlayer(player);
          efficacies().Reflect(reply.fieldEfficacies);
        }
        Call(onSuccess, player.id);
      },
      onFailure);
}

void GameWork::GetPlayerPackage(OnDone onSuccess) {
  const auto missing = make_shared<Outdated>(std::exchange(outdated(), {}));
  if (missing_) missing->AddParts(*missing_);
  missing_ = missing;
  if (!missing->hasParts()) return Call(onSuccess);
  const auto got = [&](bool Outdated::* part) {
    return [=] {
      (*missing).*part = false;
      if (!missing->hasParts()) Call(onSuccess);
    };
  };
  const Outdated wanted = *missing;
  if (wanted.walkStone) GetWalkStone(got(&Outdated::walkStone));
  if (wanted.player) GetPlayer(got(&Outdated::player));
  if (wanted.badgeCount) badges().Fetch(got(&Outdated::badgeCount));
}

void GameWork::GetWalkStone(OnDone onSuccess) {
  make_shared<MyWalkStones>()->Get(
      [this, onSuccess = std::move(onSuccess)](const records::WalkStoneShop::PurchaseResult& reply) {
        efficacies().Reflect(reply.fieldEfficacies);
        wallet().ReflectWalkStone(reply.walkStone);
        Call(onSuccess);
        onRefreshed.Raise();
      });
}

// ---- Items

void GameWork::BuyItem(const std::string& productId, std::int32_t count, OnDone onSuccess,
                       std::function<void(PurchaseFailure)> onFailure) {
  const auto product = tables_.GetOpItemShopList(productId);
  if (!product) return Call(onFailure, PurchaseFailure::OutOfSaleTerm);
  make_shared<MyBillingItemsShop>()->Post(
      {product->id, count},
      [=, this](const records::BillingItemShop::PurchaseResult& result) {
        ReflectPurchase(result);
        ReportSpent(productId, result.walkStone);
        Call(onSuccess);
      },
      [this, onFailure = std::move(onFailure)](PurchaseFailure reason) {
        GetWalkStone(nullptr);  // the player may have fewer walk stones than the game shows
        Call(onFailure, reason);
      });
}

// Applies a purchase, except for the items: they arrive as game events of the reply, and are already in the
// bag.
void GameWork::ReflectPurchase(const records::BillingItemShop::PurchaseResult& result) {
  efficacies().Reflect(result.fieldEfficacies);
  wallet().ReflectWalkStone(result.walkStone);
  badges().Reflect(result.badge);
  if (!result.playerUpdates) return;
  notes().Reflect(result.playerUpdates->noteRemain);
  walkingPoints().Reflect(result.playerUpdates->qmp);
}

// Updates the bag after a refusal too, because the player may have fewer items than the game shows.
void GameWork::UseItem(std::int32_t itemId, std::int32_t count, OnDone onSuccess, OnDone onRefused) {
  make_shared<MyInventory>()->UsePost(
      itemId, count,
      [this, itemId, onSuccess = std::move(onSuccess)](const records::Inventory::ItemUseResult& result) {
        if (result.player) ReflectPlayer(*result.player);
        efficacies().Reflect(result.fieldEfficacies);
        onItemUsed.Raise(itemId);
        Call(onSuccess);
      },
      [this, onRefused = std::move(onRefused)](const std::string&) {
        GetWalkStone(nullptr);  // the reply to this request contains the whole bag
        Call(onRefused);
      });
}

}  // namespace state
