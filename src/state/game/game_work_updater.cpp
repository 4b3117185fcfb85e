/*
 * Asks the server about the player, walk stones, badges, skins and purchases, writes the replies
 * into the parts of GameWork and then calls back, so a success callback finds the new state in
 * place. Replies with a whole player go through Reflect, those of the item shop through
 * UpdateFromPurchaseResult. GetPlayerPackage bundles three of the requests, chosen by the flags
 * that GameWork has gathered. Sending a request changes nothing in GameWork except those flags,
 * which are cleared.
 */
#include "state/game/game_work_updater.h"

#include "framework/objects/call.h"
#include "framework/records/required.h"
#include "network/services/inbox.h"
#include "network/services/inventory.h"
#include "save/player_save.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/reading/reading.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/bag.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/item_box.h"
#include "state/game/session/notes.h"
#include "state/game/session/skins.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"

namespace state {

using framework::Call;
using framework::Required;
using std::make_shared;
using namespace network::services;
namespace records = network::records;

namespace {

// The reply handlers call this again when they run instead of keeping a reference from the time of
// the request.
GameWork& Game() { return *engine::Ref<GameWork>(GameWork::instance()); }

// A reply about the player as a whole; without the player it counts as none.
template <class Reply>
void Reflect(const Reply& reply) {
  Game().ReflectPlayer(Required(reply.player));
  Game().efficacies().Reflect(reply.fieldEfficacies);
}

}  // namespace

// -- The player

void GameWorkUpdater::GetPlayer(OnDone onSuccess, bool initEventHandler) {
  // The handler captures by value, since it runs after this method has returned.
  make_shared<MyPlayer>()->Get([=](const records::Players::PlayerWithOtherParams& reply) {
    Reflect(reply);
    if (initEventHandler) Game().bag().Follow(reply.experiments);
    Call(onSuccess);
  });
}

// Repeats the name and skin that the player already has, so the request changes neither, and its
// reply brings the current player. Without a player or a skin it falls back to GetPlayer.
void GameWorkUpdater::PutPlayer(OnDone onSuccess, OnDone onFailure) {
  const PlayerWork* player = Game().playerWork();
  // Without all that the request says of the player, it would erase the rest on the server.
  if (player == nullptr || !player->skinWork) return GetPlayer(std::move(onSuccess), false);
  ChangePlayer(player->name(), player->skinWork->skinId, std::move(onSuccess), std::move(onFailure));
}

void GameWorkUpdater::ChangePlayer(const std::string& name, std::int32_t skinId, OnDone onSuccess,
                                   OnDone onFailure) {
  // playerWork() must not be null here, because its uniqId goes into the request. PutPlayer tests
  // that before calling; other callers have to see to it themselves.
  make_shared<MyPlayer>()->Put(
      {Game().playerWork()->uniqId, name, skinId, 1},
      [onSuccess = std::move(onSuccess)](const auto& reply) {
        Reflect(reply);
        PlayerWork* player = Game().playerWork();
        // Takes the name from the reply rather than the one asked for, so the player shows what
        // the server has accepted.
        if (player != nullptr) player->SetName(reply.player->name);
        // A new player's features are known only now.
        if (!Game().bag().isFollowing()) Game().bag().Follow(reply.experiments);
        Call(onSuccess);
      },
      std::move(onFailure));
}

void GameWorkUpdater::CreatePlayer(const std::string& playerName, std::optional<std::int32_t> skinId,
                                   const std::string& recoveryCode,
                                   std::function<void(const std::string&)> onSuccess,
                                   std::function<void(CreateError)> onFailure) {
  save::Account& user = save::PlayerSave::instance().account;
  records::Players::PlayerMaking making;
  making.name = playerName;
  making.skinId = skinId;
  making.accountId = user.hashedAccountId();
  making.accountProviderId = user.accountProvider;
  making.secretKey = save::Account::GetSecureRandomBytesAsString(16);
  making.signature = user.AccountSignature(making.nonce);
  if (!recoveryCode.empty()) making.recoveryCode = recoveryCode;
  // Saves the account before the request goes out; the key made above isn't in it yet and is set
  // only once the reply confirms the player.
  user.Save();
  make_shared<MyPlayers>(user)->Post(
      making,
      [=, secretKey = making.secretKey](const records::Players::GameUserWithCreatedPlayer& reply) {
        // A new player keeps the key made here, which the handler carries along. With a recovery
        // code the key comes from the reply instead. If that one is empty, the call fails before
        // the account or GameWork is touched.
        const std::string& secret = recoveryCode.empty() ? secretKey : reply.secretKey;
        if (secret.empty()) return Call(onFailure, CreateError::ClientInitializationError);
        // The key is set and saved before onSuccess, so requests that the callback makes already
        // find it in the account.
        save::PlayerSave::instance().account.SetSecretKey(secret);
        save::PlayerSave::instance().account.Save();
        Reflect(reply);
        Call(onSuccess, Required(reply.player).id);
      },
      onFailure);
}

void GameWorkUpdater::GetPlayerPackage(OnDone onSuccess, OnDone onFailure) {
  // Takes the flags and clears them in one step, before sending. A flag that is set while the
  // requests are under way thus stays for the next call instead of being wiped at the end.
  const UpdateRequest wanted = std::exchange(Game().GetUpdateRequest(), {false, false, false});
  struct Package {
    int unfinished = 1;  // this call
    bool failed = false;
  };
  // Shared, because each copy of finish has to count down the same number.
  const auto package = make_shared<Package>();
  const auto finish = [=](bool failed) {
    package->failed |= failed;
    // Calls back once, when the last part has ended, and with onFailure if one of the parts
    // reported a failure. With walk stones and badges wanted the count is 1 + 2 = 3: the two
    // replies take it to 1 and the closing finish below to 0, in whichever order they come.
    if (--package->unfinished == 0) Call(package->failed ? onFailure : onSuccess);
  };
  const OnDone onPart = [finish] { finish(false); };
  package->unfinished += wanted.walkStone + wanted.player + wanted.badgeCount;
  if (wanted.walkStone) GetWalkStone(onPart);
  if (wanted.player) PutPlayer(onPart, [finish] { finish(true); });
  if (wanted.badgeCount) GetBadgeCount(onPart);
  // Gives up this call's own share. Until then a part that ends at once can't bring the count to 0
  // while others are still to be sent; with no part wanted, this line alone leads to onSuccess.
  finish(false);
}

void GameWorkUpdater::GetWalkStone(OnDone onSuccess) {
  make_shared<MyWalkStones>()->Get([=](const records::WalkStoneShop::PurchaseResult& reply) {
    Game().efficacies().Reflect(reply.fieldEfficacies);
    Game().wallet().ReflectWalkStone(reply.walkStone);
    Call(onSuccess);
  });
}

void GameWorkUpdater::GetBadgeCount(OnDone onSuccess) {
  make_shared<MyBadge>()->BadgeCountGet(MyBadge::Filter::All, [=](const records::BadgeCountResult& badge) {
    Game().badges().Reflect(badge);
    Call(onSuccess);
  });
}

void GameWorkUpdater::GetSkins(OnDone onSuccess) {
  constexpr int kMost = 100;
  make_shared<MyUsableSkins>()->GetPaging(
      [=](const std::vector<std::int32_t>& ids, std::int32_t) {
        Game().skins().Reflect(ids);
        Call(onSuccess);
      },
      kMost, 0);
}

// -- Shops

void GameWorkUpdater::BuyItem(const std::string& productId, std::int32_t count, OnDone onSuccess,
                              std::function<void(PurchaseFailure)> onFailure) {
  // A product that the table doesn't have is refused here as out of sale, without a request.
  const auto product = masterdata::Database::instance()->GetOpItemShopList(productId);
  if (!product) return Call(onFailure, PurchaseFailure::OutOfSaleTerm);
  make_shared<MyBillingItemsShop>()->Post(
      {product->id, count},
      [=](const records::BillingItemShop::PurchaseResult& result) {
        // The purchase is written into GameWork first, so both the report and the callback come
        // after the new balance.
        UpdateFromPurchaseResult(result);
        Game().ReportSpent(productId, result.walkStone);
        Call(onSuccess);
      },
      onFailure);
}

void GameWorkUpdater::UseItem(std::int32_t itemId, OnDone onSuccess, OnDone onFailure) {
  make_shared<MyInventory>()->UsePost(
      itemId,
      [=](const records::Inventory::ItemUseResult& result) {
        Game().ReflectItemUseResponse(result);
        Call(onSuccess);
      },
      [=](auto) { Call(onFailure); });
}

void GameWorkUpdater::UseExpansionItem(OnDone onSuccess, OnDone onFailure) {
  const auto item = Game().itemBox().GetExpansionItemWork();
  item ? UseItem(item->itemId, std::move(onSuccess), std::move(onFailure)) : Call(onFailure);
}

void GameWorkUpdater::UpdateFromPurchaseResult(const records::BillingItemShop::PurchaseResult& result) {
  GameWork& game = Game();
  game.efficacies().Reflect(result.fieldEfficacies);
  game.wallet().ReflectWalkStone(result.walkStone);
  game.badges().Reflect(result.badge);
  // Walk stones, efficacies and badges are reflected for any purchase; notes and walking points
  // only if the result has player updates.
  if (!result.playerUpdates) return;
  game.notes().Reflect(result.playerUpdates->noteRemain);
  game.walkingPoints().Reflect(result.playerUpdates->qmp);
}

}  // namespace state
