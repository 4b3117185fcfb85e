#pragma once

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
};

// The phone's store. A paid purchase stays open until it is confirmed: until then every initialisation
// reports it again.
class Store {
 public:
  // Error codes, as the purchase flow reads them.
  static constexpr int kNoError = 0, kUserCancelled = 10, kFailed = 1;

  struct Listener {
    std::function<void(bool ready)> onInitialized;  // once
    std::function<void(const StoreProduct&)> onPaid;
    std::function<void(const StoreProduct&)> onFailed;  // see lastErrorCode
  };

  virtual ~Store() = default;
  virtual void Initialize(const std::vector<std::string>& productIds, Listener listener) = 0;
  virtual void Release() = 0;                                       // nothing more is reported
  virtual const StoreProduct* Find(std::string_view id) const = 0;  // none: not on sale
  virtual void Purchase(const std::string& id) = 0;
  virtual void Confirm(const std::string& id) = 0;
  virtual int lastErrorCode() const = 0;
};

// A till for play money: paying always works, and open purchases are kept in a file. What is on sale, and for
// how much, is told by the game. Where nobody tells it, there is no store.
class PlayStore final : public Store {
 public:
  using Offer = std::function<std::optional<StoreProduct>(const std::string& productId)>;
  PlayStore(Offer offer, std::filesystem::path openPurchases)
      : offer_(std::move(offer)), openPurchases_(std::move(openPurchases)) {}

  void Initialize(const std::vector<std::string>& productIds, Listener listener) override;
  void Release() override;
  const StoreProduct* Find(std::string_view id) const override;
  void Purchase(const std::string& id) override;
  void Confirm(const std::string& id) override;
  int lastErrorCode() const override { return lastError_; }
  // The next purchase ends with this error instead of a payment.
  void LetNextFail(int code) { nextError_ = code; }

 private:
  struct Payment {
    std::string productId, transactionId, receipt;
  };
  StoreProduct* Product(std::string_view id);
  void ReadOpen();
  bool SaveOpen() const;
  void Report(const Payment& payment);

  Offer offer_;
  std::filesystem::path openPurchases_;
  Listener listener_;
  std::vector<StoreProduct> products_;
  std::vector<Payment> open_;
  int lastError_ = kNoError, nextError_ = kNoError;
  Answers answers_;
};

}  // namespace engine
