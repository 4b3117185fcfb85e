#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/services/answers.h"

namespace engine {

struct StoreProduct {
  std::string id;
  std::string title, description;  // texts in the player's language
  double price = 0;
  std::string currency;   // ISO code
  std::string priceText;  // formatted by the store
  // Data of the last payment:
  std::string transactionId, receipt;
  std::string buyer{};  // the buyer as given to Purchase
};

// Store sells goods for play money. A paid purchase stays open until it is confirmed: it is kept in a file,
// and every initialisation reports it again, so that nothing that was paid is forgotten. The game provides a
// Shop, which defines what is on sale and how the player pays. Without a Shop, there is no store.
class Store {
 public:
  // Error codes for the purchase flow.
  static constexpr int kNoError = 0, kUserCancelled = 10;
  static constexpr int kFailed = 1;   // nothing was paid
  static constexpr int kWaiting = 4;  // the payment needs approval, and the goods come later
  static constexpr int kPaid = 5;     // the product is paid for, and the goods are still to come

  enum class Payment {
    Paid,
    Cancelled,
    Refused,  // the bank refuses the payment
    Waiting,  // the payment needs approval, which takes a minute
    Forged,   // the receipt is forged, and no server should accept it
  };
  struct Shop {
    std::function<std::optional<StoreProduct>(const std::string& productId)> offer;
    std::function<void(const StoreProduct& product, std::function<void(Payment)> onAnswer)> ask;
  };
  struct Listener {
    std::function<void(bool ready)> onInitialized;  // called once
    std::function<void(const StoreProduct&)> onPaid;
    std::function<void(const StoreProduct&)> onFailed;  // lastErrorCode holds the reason
  };

  Store(Shop shop, std::filesystem::path openPurchases)
      : shop_(std::move(shop)), openPurchases_(std::move(openPurchases)) {}

  void Initialize(const std::vector<std::string>& productIds, Listener listener);
  void Release();                                       // stops all reports
  const StoreProduct* Find(std::string_view id) const;  // null: not on sale
  // Begins a purchase. `buyer` is returned with the payment and is part of its receipt, because somebody else
  // may play on this device by the time a payment is approved.
  void Purchase(const std::string& id, const std::string& buyer);
  void Confirm(const std::string& id);
  void GiveBack(const std::string& id) { Confirm(id); }  // there is no refund, as it was play money
  int lastErrorCode() const { return lastError_; }
  // Returns the products with a purchase that isn't confirmed yet, or that waits for approval. They can't be
  // bought again meanwhile.
  std::vector<std::string> openPurchases() const;
  // Returns why a product can't be bought again at the moment: kWaiting or kPaid. kNoError if it can.
  int OpenState(std::string_view id) const;

 private:
  struct Open {
    std::string productId, transactionId, receipt;
    std::int64_t paidAt = 0;  // Unix seconds; in the future while it waits for approval
    std::string buyer;
  };
  StoreProduct* Product(std::string_view id);
  void ReadOpen();
  bool SaveOpen() const;
  void Settle(const std::string& id, const std::string& buyer, Payment payment);
  void Fail(const std::string& id, int error);
  void Report(const Open& open);

  Shop shop_;
  std::filesystem::path openPurchases_;
  Listener listener_;
  std::vector<StoreProduct> products_;
  std::vector<Open> open_;
  int lastError_ = kNoError;
  Answers answers_;
};

}  // namespace engine
