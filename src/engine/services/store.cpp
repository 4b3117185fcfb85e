#include "engine/services/store.h"

#include <algorithm>
#include <chrono>
#include <nlohmann/json.hpp>
#include <utility>

#include "engine/files/files.h"
#include "engine/random/random.h"

namespace engine {

namespace {

constexpr std::int64_t kApproval = 60;  // seconds

std::int64_t Now() {
  return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch())
      .count();
}

// Whether a payment waits for approval. If its time is too far in the future for that, the clock was set back
// after the payment.
bool Waits(std::int64_t paidAt, std::int64_t now) { return paidAt > now && paidAt <= now + kApproval; }

}  // namespace

void Store::Initialize(const std::vector<std::string>& productIds, Listener listener) {
  Release();
  listener_ = std::move(listener);
  const bool ready = shop_.offer != nullptr;
  for (const std::string& id : productIds) {
    if (auto product = ready ? shop_.offer(id) : std::nullopt) products_.push_back(std::move(*product));
  }
  answers_.Post([this, ready] {
    if (listener_.onInitialized) listener_.onInitialized(ready);
  });
  if (!ready) return;
  ReadOpen();
  for (const Open& open : open_) Report(open);
}

void Store::Release() {
  answers_ = {};  // drops answers that the listener hasn't received yet
  listener_ = {};
  products_.clear();
}

// -- Open purchases

void Store::ReadOpen() {
  open_.clear();
  const auto text = ReadFile(openPurchases_);
  if (!text) return;
  try {
    const auto list = nlohmann::json::parse(*text);
    for (const auto& row : list) {
      open_.push_back({row.at("productId").get<std::string>(), row.at("transactionId").get<std::string>(),
                       row.at("receipt").get<std::string>(), row.value("paidAt", Now()),
                       row.value("buyer", "")});
    }
  } catch (const std::exception&) {
    SetAside(openPurchases_);
  }
}

bool Store::SaveOpen() const {
  nlohmann::json list = nlohmann::json::array();
  for (const Open& open : open_) {
    list.push_back({{"productId", open.productId},
                    {"transactionId", open.transactionId},
                    {"receipt", open.receipt},
                    {"paidAt", open.paidAt},
                    {"buyer", open.buyer}});
  }
  return WriteFile(openPurchases_, list.dump(1) + "\n");
}

// Reports a payment once it has been approved, which is tested in every frame.
void Store::Report(const Open& open) {
  answers_.Post([this, open] {
    if (Waits(open.paidAt, Now())) return Report(open);
    StoreProduct* product = Product(open.productId);
    if (product == nullptr || !listener_.onPaid) return;
    product->transactionId = open.transactionId;
    product->receipt = open.receipt;
    product->buyer = open.buyer;
    listener_.onPaid(StoreProduct(*product));
  });
}

// -- Purchases

StoreProduct* Store::Product(std::string_view id) {
  const auto found = std::ranges::find(products_, id, &StoreProduct::id);
  return found != products_.end() ? &*found : nullptr;
}

const StoreProduct* Store::Find(std::string_view id) const { return const_cast<Store*>(this)->Product(id); }

void Store::Purchase(const std::string& id, const std::string& buyer) {
  const StoreProduct* product = Find(id);
  if (product == nullptr) return;
  // As in any store, a product whose payment is open can't be paid again.
  if (const int state = OpenState(id); state != kNoError) return Fail(id, state);
  shop_.ask(*product, [this, life = answers_.life(), id, buyer](Payment payment) {
    if (!life.expired()) Settle(id, buyer, payment);
  });
}

void Store::Settle(const std::string& id, const std::string& buyer, Payment payment) {
  if (payment == Payment::Cancelled) return Fail(id, kUserCancelled);
  if (payment == Payment::Refused) return Fail(id, kFailed);
  const std::string transaction = RandomHex(12);
  const std::int64_t paidAt = Now() + (payment == Payment::Waiting ? kApproval : 0);
  const nlohmann::json receipt{{"productId", payment == Payment::Forged ? "" : id},
                               {"transactionId", transaction},
                               {"accountId", buyer},
                               {"purchaseTime", Now() * 1000}};
  open_.push_back({id, transaction, receipt.dump(), paidAt, buyer});
  if (!SaveOpen()) {
    open_.pop_back();  // a payment that can't be saved might be forgotten, so it fails
    return Fail(id, kFailed);
  }
  lastError_ = kNoError;
  if (payment == Payment::Waiting) Fail(id, kWaiting);
  Report(open_.back());
}

void Store::Fail(const std::string& id, int error) {
  lastError_ = error;
  answers_.Post([this, id] {
    const StoreProduct* product = Find(id);
    if (product != nullptr && listener_.onFailed) listener_.onFailed(StoreProduct(*product));
  });
}

std::vector<std::string> Store::openPurchases() const {
  std::vector<std::string> ids;
  for (const Open& open : open_) ids.push_back(open.productId);
  return ids;
}

int Store::OpenState(std::string_view id) const {
  const auto open = std::ranges::find(open_, id, &Open::productId);
  if (open == open_.end()) return kNoError;
  return Waits(open->paidAt, Now()) ? kWaiting : kPaid;
}

void Store::Confirm(const std::string& id) {
  if (std::erase_if(open_, [&](const Open& open) { return open.productId == id; }) > 0) SaveOpen();
}

}  // namespace engine
