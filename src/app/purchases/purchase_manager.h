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
namespace network {
struct Wait;
}
namespace state {
class Game;
}

namespace app {

// Buys for real money. What the player has paid for arrives exactly once, even if game or server fail in
// between:
//   the store asks the player ─▶ paid, and open at the store ─▶ the server accepts the receipt, once
//                                  ▲                              │
//                                  └─ repeated at each start ──── until it is confirmed at the store,
//                                                                  or refunded, if the server refuses it
// The store is open while there is a player. One object of the first scene owns this.
class PurchaseManager : public framework::SingletonBehaviour<PurchaseManager> {
 public:
  enum class FailureReason {
    Uninitialized,       // there is no player yet
    NoSupportedBilling,  // there is no store
    Cancel,              // the player has cancelled the payment
    PurchaseProduct,     // the store has refused the payment
    Deferred,            // this purchase, or another one, still needs approval
    OnItsWay,            // the product is paid for, but the server hasn't delivered it yet
    ProductNotFound,
    BuyWalkStoneFailed,  // the server refuses the receipt
    OutOfSaleTerm        // the product is no longer on sale; only the shops report this
  };
  using Result = network::records::WalkStoneShop::PurchaseResult;
  using OnSuccess = std::function<void(const Result& result)>;
  using OnFailure = std::function<void(FailureReason reason)>;

  PurchaseManager(state::Game& game, const field::Map& map) : game_(game), map_(map) {}

  // When onSuccess is called, the game's state already contains the result.
  void PurchaseProduct(const std::string& productId, OnSuccess onSuccess, OnFailure onFailure);
  // Stops waiting for the purchase. Its result is then reported on the map.
  void Leave();
  // Products that are paid for or need approval, and haven't been delivered.
  std::vector<std::string> openPurchases() const;
  // Returns why an open product can't be bought again yet.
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
    std::shared_ptr<network::Wait> wait;  // null: nobody waits
    bool isPaid = false, isLeft = false;
    // Whether the purchase continues in the background, so that the player may buy something else.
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
  // Ends the current purchase and returns it. Returns nothing if it is for another product.
  std::optional<Purchase> TakePurchase(const std::string& productId);

  state::Game& game_;
  const field::Map& map_;
  std::shared_ptr<engine::Store> store_;  // null while there is no player
  bool hasStore_ = false;                 // whether the store has products
  std::optional<Purchase> purchase_;
  std::vector<std::string> arrived_;  // titles of products that the map still has to report
};

// The message for the player; empty if none is needed.
std::string PurchaseErrorText(PurchaseManager::FailureReason reason);

}  // namespace app
