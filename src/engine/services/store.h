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
  std::string title, description;  // in the player's language
  double price = 0;
  std::string currency;   // ISO code
  std::string priceText;  // as the store writes it
  // Of the last payment:
  std::string transactionId, receipt;
  std::string buyer{};  // as the game has named him
};

// A till for play money. A paid purchase stays open until it is confirmed: until then every initialisation
// reports it again, and it lies in a file, so that nothing that was paid is forgotten. What is on sale and
// how the player pays is told by the game; where nobody tells it, there is no store.
class Store {
 public:
  // Error codes, as the purchase flow reads them.
  static constexpr int kNoError = 0, kUserCancelled = 10;
  static constexpr int kFailed = 1;   // nothing was paid
  static constexpr int kWaiting = 4;  // for approval: the goods come later
  static constexpr int kPaid = 5;     // it is paid for, and the goods are still to come

  enum class Payment {
    Paid,
    Cancelled,
    Refused,  // by the bank
    Waiting,  // for somebody's approval, which takes a minute
    Forged,   // with a receipt that no server should accept
  };
  struct Shop {
    std::function<std::optional<StoreProduct>(const std::string& productId)> offer;
    std::function<void(const StoreProduct& product, std::function<void(Payment)> onAnswer)> ask;
  };
  struct Listener {
    std::function<void(bool ready)> onInitialized;  // once
    std::function<void(const StoreProduct&)> onPaid;
    std::function<void(const StoreProduct&)> onFailed;  // see lastErrorCode
  };

  Store(Shop shop, std::filesystem::path openPurchases)
      : shop_(std::move(shop)), openPurchases_(std::move(openPurchases)) {}

  void Initialize(const std::vector<std::string>& productIds, Listener listener);
  void Release();                                       // nothing more is reported
  const StoreProduct* Find(std::string_view id) const;  // none: not on sale
  // `buyer` comes back with the payment and stands in its receipt: by the time it is approved, somebody else
  // may play on this device.
  void Purchase(const std::string& id, const std::string& buyer);
  void Confirm(const std::string& id);
  void GiveBack(const std::string& id) { Confirm(id); }  // nothing was handed over; it was play money
  int lastErrorCode() const { return lastError_; }
  // Products with a purchase that isn't confirmed yet, or waits for approval. They can't be bought meanwhile.
  std::vector<std::string> openPurchases() const;
  // Why this one can't be bought meanwhile: kWaiting or kPaid; else kNoError.
  int OpenState(std::string_view id) const;

 private:
  struct Open {
    std::string productId, transactionId, receipt;
    std::int64_t paidAt = 0;  // in the future while it waits for approval
    std::string buyer;
  };
  StoreProduct* Product(std::string_view id);
  void ReadOpen();
  bool SaveOpen() const;
  void Settle(const std::string& id, const std::string& buyer, Payment payment);
  void Fail(const std::string& id, int error);
  void Report(const Open& open);
  void ReportLater();

  Shop shop_;
  std::filesystem::path openPurchases_;
  Listener listener_;
  std::vector<StoreProduct> products_;
  std::vector<Open> open_;
  int lastError_ = kNoError;
  bool isWatching_ = false;
  Answers answers_;
};

}  // namespace engine
