#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/services/store.h"
#include "framework/objects/singleton.h"
#include "network/records/shops.h"

namespace field {
struct Map;
}
namespace state {
class Game;
}

namespace app {

// Buys for real money. What the player has paid for arrives exactly once, whatever dies on the way:
//   the store asks the player ─▶ paid, and open at the store ─▶ the server takes the receipt, once
//                                  ▲                              │
//                                  └─ told again at each start ─── until it is confirmed at the store,
//                                                                  or given back, where the server says no
// The store is open while there is a player. One object of the first scene owns this.
class PurchaseManager : public framework::SingletonBehaviour<PurchaseManager> {
 public:
  enum class FailureReason {
    Uninitialized,       // there is no player yet
    NoSupportedBilling,  // there is no store
    Cancel,              // by the player
    PurchaseProduct,     // by the store
    Deferred,            // it waits for approval, or another purchase does
    OnItsWay,            // it is paid for, and the server hasn't handed it over yet
    ProductNotFound,
    BuyWalkStoneFailed,  // the server doesn't accept the receipt
    OutOfSaleTerm        // found out by the shops
  };
  using Result = network::records::WalkStoneShop::PurchaseResult;
  using OnSuccess = std::function<void(const Result& result)>;
  using OnFailure = std::function<void(FailureReason reason)>;

  PurchaseManager(state::Game& game, const field::Map& map) : game_(game), map_(map) {}

  // The result is in the state of the game when onSuccess hears of it.
  void PurchaseProduct(const std::string& productId, OnSuccess onSuccess, OnFailure onFailure);
  // The player doesn't wait for the purchase any longer, and hears of it on the map.
  void Leave();
  // Products that are paid or wait for approval, and haven't arrived.
  std::vector<std::string> openPurchases() const;
  // Of such a product: why it can't be bought again meanwhile.
  std::optional<FailureReason> WhyOpen(const std::string& productId) const;

  void OnUpdate() override;

 protected:
  void OnDestroySingleton() override { Release(); }

 private:
  // The purchase that the player is waiting for.
  struct Purchase {
    std::string productId;
    OnSuccess onSuccess;
    OnFailure onFailure;
    std::shared_ptr<void> calm;
    bool isPaid = false, isLeft = false;
    // Goes on without the player, who may buy something else.
    bool isOnItsWay() const { return isPaid && isLeft; }
  };

  bool isOpen() const { return store_ != nullptr; }
  void Initialize();
  void Release();
  void OnPaid(const engine::StoreProduct& product);
  void OnRefused(const engine::StoreProduct& product);
  bool IsAnothers(const engine::StoreProduct& product) const;
  void Reflect(const Result& result);
  void Credit(const engine::StoreProduct& product, const Result& result);
  // The player's purchase, if it is of that product.
  std::optional<Purchase> TakePurchase(const std::string& productId);

  state::Game& game_;
  const field::Map& map_;
  std::shared_ptr<engine::Store> store_;  // while there is a player
  bool hasStore_ = false;                 // it sells something
  std::optional<Purchase> purchase_;
  std::vector<std::string> arrived_;  // the player still has to hear of them, on the map
};

// What the player reads; empty where there is nothing to say.
std::string PurchaseErrorText(PurchaseManager::FailureReason reason);

}  // namespace app
