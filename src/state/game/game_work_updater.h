#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "network/services/players.h"
#include "network/services/shops.h"

namespace state {

// The requests about the player that several screens make. Each writes its reply into GameWork and calls back
// after that.
class GameWorkUpdater {
 public:
  using OnDone = std::function<void()>;
  // -- The player
  static void GetPlayer(OnDone onSuccess, bool initEventHandler);
  static void PutPlayer(OnDone onSuccess, OnDone onFailure = nullptr);
  // Another name or skin for the player. What the server refuses stays as it was.
  static void ChangePlayer(const std::string& name, std::int32_t skinId, OnDone onSuccess, OnDone onFailure);
  using CreateError = network::services::MyPlayers::CreateError;
  // Without a recovery code a new player; with one, the player that it stands for.
  static void CreatePlayer(const std::string& playerName, std::optional<std::int32_t> skinId,
                           const std::string& recoveryCode,
                           std::function<void(const std::string& playerId)> onSuccess,
                           std::function<void(CreateError)> onFailure);
  // Everything that GameWork wants to have anew, at the same time.
  static void GetPlayerPackage(OnDone onSuccess, OnDone onFailure = nullptr);
  static void GetWalkStone(OnDone onSuccess);
  static void GetBadgeCount(OnDone onSuccess);
  static void GetSkins(OnDone onSuccess);

  // -- Shops
  using PurchaseFailure = network::services::MyBillingItemsShop::FailureReason;
  // For walk stones: "qmp_charge", "circle_expansion", "10_notes" and what else the table of the item shop
  // sells.
  static void BuyItem(const std::string& productId, std::int32_t count, OnDone onSuccess,
                      std::function<void(PurchaseFailure)> onFailure);
  // One that the player has.
  static void UseItem(std::int32_t itemId, OnDone onSuccess, OnDone onFailure);
  // Makes the item box larger with an item that the player has for that. Fails where there is none.
  static void UseExpansionItem(OnDone onSuccess, OnDone onFailure);
  static void UpdateFromPurchaseResult(
      const network::records::BillingItemShop::PurchaseResult& purchaseResult);
};

}  // namespace state
