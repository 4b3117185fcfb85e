#include "engine/services/store.h"

#include <algorithm>
#include <chrono>
#include <nlohmann/json.hpp>
#include <utility>

#include "engine/files/files.h"
#include "engine/random/random.h"

namespace engine {

void PlayStore::Initialize(const std::vector<std::string>& productIds, Listener listener) {
  Release();
  listener_ = std::move(listener);
  const bool ready = offer_ != nullptr;
  for (const std::string& id : productIds) {
    if (auto product = ready ? offer_(id) : std::nullopt) products_.push_back(std::move(*product));
  }
  answers_.Post([this, ready] {
    if (listener_.onInitialized) listener_.onInitialized(ready);
  });
  if (!ready) return;
  ReadOpen();
  for (const Payment& payment : open_) Report(payment);
}

void PlayStore::Release() {
  answers_ = {};  // what was on its way to the last listener
  listener_ = {};
  products_.clear();
}

// -- Open purchases

void PlayStore::ReadOpen() {
  open_.clear();
  const auto text = ReadFile(openPurchases_);
  if (!text) return;
  try {
    const auto list = nlohmann::json::parse(*text);
    for (const auto& row : list) {
      open_.push_back({row.at("productId").get<std::string>(), row.at("transactionId").get<std::string>(),
                       row.at("receipt").get<std::string>()});
    }
  } catch (const std::exception&) {
    SetAside(openPurchases_);
  }
}

bool PlayStore::SaveOpen() const {
  nlohmann::json list = nlohmann::json::array();
  for (const Payment& p : open_) {
    list.push_back({{"productId", p.productId}, {"transactionId", p.transactionId}, {"receipt", p.receipt}});
  }
  return WriteFile(openPurchases_, list.dump(1) + "\n");
}

void PlayStore::Report(const Payment& payment) {
  answers_.Post([this, payment] {
    StoreProduct* product = Product(payment.productId);
    if (product == nullptr || !listener_.onPaid) return;
    product->transactionId = payment.transactionId;
    product->receipt = payment.receipt;
    listener_.onPaid(StoreProduct(*product));
  });
}

// -- Purchases

StoreProduct* PlayStore::Product(std::string_view id) {
  const auto found = std::ranges::find(products_, id, &StoreProduct::id);
  return found != products_.end() ? &*found : nullptr;
}

const StoreProduct* PlayStore::Find(std::string_view id) const {
  return const_cast<PlayStore*>(this)->Product(id);
}

void PlayStore::Purchase(const std::string& id) {
  const StoreProduct* product = Find(id);
  if (product == nullptr) return;
  lastError_ = std::exchange(nextError_, kNoError);
  // As in any store, a product whose payment is open can't be paid again.
  if (std::ranges::find(open_, id, &Payment::productId) != open_.end()) lastError_ = kFailed;
  if (lastError_ == kNoError) {
    const std::string transaction = RandomHex(12);
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    const nlohmann::json receipt{
        {"productId", id},
        {"transactionId", transaction},
        {"purchaseTime", std::chrono::duration_cast<std::chrono::milliseconds>(now).count()}};
    open_.push_back({id, transaction, receipt.dump()});
    if (SaveOpen()) return Report(open_.back());
    open_.pop_back();  // nobody pays for what may be forgotten
    lastError_ = kFailed;
  }
  answers_.Post([this, failed = *product] {
    if (listener_.onFailed) listener_.onFailed(failed);
  });
}

void PlayStore::Confirm(const std::string& id) {
  if (std::erase_if(open_, [&](const Payment& p) { return p.productId == id; }) > 0) SaveOpen();
}

}  // namespace engine
