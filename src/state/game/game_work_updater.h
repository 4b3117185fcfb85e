#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "network/services/players.h"
#include "network/services/shops.h"
#include "state/game/session/shop_offers.h"

namespace state {

// Brings what the server tells into the state of the game: the game events that travel with replies, and the
// requests about the player that several screens make. Each writes its reply into GameWork and calls back
// after that.
class GameWorkUpdater {
 public:
  using OnDone = std::function<void()>;
  using Event = network::records::Common::Events;

  // -- Game events. There are handlers for the features that are on for the player; without any, events pass
  // unseen.
  static void EmitEvent(const network::records::Responses::ApiResponse& reply);
  // `experiments` are the player's features. Calls back when what they need is there.
  static void InitEventHandlers(const std::vector<std::string>& experiments, const OnDone& onSuccess);
  // The last hundred, oldest first.
  static const std::vector<Event>& EventHistory() { return msEventHistory; }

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
  static void GetExpansionItemBoxItem(const OnDone& onSuccess);
  static void GetBadgeCount(OnDone onSuccess);
  static void GetInventory(const OnDone& onSuccess);
  static void GetSkins(OnDone onSuccess);

  // -- Shops
  using Products = std::vector<network::records::WalkStoneShop::Product>;
  static void GetWalkStonesShopProducts(
      ShopOffers::ReflectType reflectType,
      std::function<void(const Products& products, const Products& soldOuts)> onFinish);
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
  // What a purchase for money did to the map.
  using AdditionalResults = decltype(network::records::WalkStoneShop::PurchaseResult::additionalResults);
  static void ProcessPurchaseAdditionalResult(const AdditionalResults& additionalResults);

 private:
  static inline std::map<std::string, void (*)(const std::string& payload)> msProcessMap;
  static inline std::vector<Event> msEventHistory;
};

}  // namespace state
