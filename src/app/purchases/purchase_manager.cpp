#include "app/purchases/purchase_manager.h"

#include <spdlog/spdlog.h>

#include "app/analytics/analytics.h"
#include "app/boot/app_manager.h"
#include "engine/services/services.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "field/city/city_block_states.h"
#include "field/walk/speed_checker.h"
#include "field/world/map.h"
#include "framework/objects/call.h"
#include "masterdata/tables/shops.h"
#include "network/services/shops.h"
#include "save/account.h"
#include "save/player_save.h"
#include "state/game/game.h"
#include "state/game/player_work.h"
#include "state/game/reading/reading.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/notes.h"
#include "state/game/session/shop_offers.h"
#include "state/game/session/wallet.h"
#include "ui/dialogs/client_text.h"
#include "ui/logs/information_log_manager.h"
#include "ui/roots/waiting.h"
#include "ui/text/text_tag.h"

namespace app {

using framework::Call;

namespace {

constexpr int kAge = 30;  // sent to the server as the age of every buyer

// Updates the map if the purchase has painted blocks.
void ReflectPaints(const field::Map& map,
                   const decltype(PurchaseManager::Result::additionalResults)& results) {
  if (!map.city) return;
  for (const auto& [key, value] : results) {
    if (key == "paint_reserved.painted") {
      if (state::ReadCount(key, value).value_or(0) > 0) map.city->states().Refresh();
    } else if (key == "paint_reserved.player_update") {
      map.city->replies().ApplyBoughtPaints(value);
    }
  }
}

PurchaseManager::FailureReason ReasonOf(int storeError) {
  using enum PurchaseManager::FailureReason;
  return storeError == engine::Store::kUserCancelled ? Cancel
         : storeError == engine::Store::kWaiting     ? Deferred
         : storeError == engine::Store::kPaid        ? OnItsWay
                                                     : PurchaseProduct;
}

// While the returned pointer is held, returning from the store's payment window doesn't log the player in
// again or show the reminder of the walking speed, and the walking speed isn't reported.
std::shared_ptr<void> KeepCalm(const field::Map& map) {
  auto* app = AppManager::instance();
  if (app == nullptr) return nullptr;
  const bool before = std::exchange(app->enableForegroundEvent, false);
  const bool reported = map.speed && map.speed->enabled();
  if (reported) map.speed->SetEnabled(false);
  return std::shared_ptr<void>(app, [&map, before, reported, app = engine::Ref<AppManager>(*app)](void*) {
    if (app) app->enableForegroundEvent = before;
    if (reported && map.speed) map.speed->SetEnabled(true);
  });
}

}  // namespace

// ---- The store

void PurchaseManager::OnUpdate() {
  const bool hasPlayer = game_.work.isEnabled() && game_.work.playerWork() != nullptr;
  if (hasPlayer && !isOpen()) Initialize();
  if (!hasPlayer && isOpen()) Release();
  if (ui::InformationLogManager::instance() == nullptr) return;  // purchases are reported only on the map
  for (const std::string& name : std::exchange(arrived_, {}))
    ui::Waiting::onNews.Raise("LOG_PURCHASE", ui::TextTag::RemoveWordWrapTags(name));
}

void PurchaseManager::Initialize() {
  store_ = engine::Services::Current().store;
  std::vector<std::string> ids;
  for (const auto& row : game_.tables.opWalkStoneShopListDictionary()) ids.push_back(row.productId);
  store_->Initialize(ids, {.onInitialized = [this](bool ready) { hasStore_ = ready; },
                           .onPaid = [this](const auto& product) { OnPaid(product); },
                           .onFailed =
                               [this](const auto& product) {
                                 const int error = store_->lastErrorCode();
                                 if (const auto purchase = TakePurchase(product.id))
                                   Call(purchase->onFailure, ReasonOf(error));
                               }});
}

// Closes the store. When it is opened the next time, it reports the unfinished purchases again.
void PurchaseManager::Release() {
  if (!store_) return;
  std::exchange(store_, nullptr)->Release();
  hasStore_ = false;
  purchase_.reset();
}

// ---- Purchases

void PurchaseManager::PurchaseProduct(const std::string& productId, OnSuccess onSuccess,
                                      OnFailure onFailure) {
  const auto obstacle = [&]() -> std::optional<FailureReason> {
    if (!isOpen()) return FailureReason::Uninitialized;
    if (!hasStore_) return FailureReason::NoSupportedBilling;
    if (purchase_ && !purchase_->isOnItsWay()) return FailureReason::Deferred;
    if (store_->Find(productId) == nullptr) return FailureReason::ProductNotFound;
    return WhyOpen(productId);
  }();
  if (obstacle) return Call(onFailure, *obstacle);
  purchase_ = Purchase{productId, std::move(onSuccess), std::move(onFailure), KeepCalm(map_),
                       network::Wait::Scope::Current()};
  store_->Purchase(productId, game_.work.playerWork()->uniqId);
}

std::optional<PurchaseManager::Purchase> PurchaseManager::TakePurchase(const std::string& productId) {
  if (!purchase_ || purchase_->productId != productId) return std::nullopt;
  auto purchase = std::exchange(purchase_, std::nullopt);
  purchase->calm = nullptr;
  return purchase;
}

void PurchaseManager::Leave() {
  if (!purchase_) return;
  purchase_->isLeft = true;
  purchase_->calm = nullptr;
}

std::vector<std::string> PurchaseManager::openPurchases() const {
  return isOpen() ? store_->openPurchases() : std::vector<std::string>();
}

std::optional<PurchaseManager::FailureReason> PurchaseManager::WhyOpen(const std::string& productId) const {
  const int state = isOpen() ? store_->OpenState(productId) : engine::Store::kNoError;
  return state != engine::Store::kNoError ? std::optional(ReasonOf(state)) : std::nullopt;
}

// Sends the receipt of a purchase to the server. Each receipt has its own request, so that a missing answer
// doesn't delay the others.
void PurchaseManager::OnPaid(const engine::StoreProduct& product) {
  if (purchase_ && purchase_->productId == product.id) {
    purchase_->isPaid = true;
    if (purchase_->wait) purchase_->wait->isPaid = true;
  }
  std::make_shared<network::services::MyWalkStonesShop>()->Post(
      {product.id, product.receipt, kAge},
      framework::WhileAlive(*this,
                            [this, product](const Result& result) {
                              if (result.additionalResults.ContainsKey("refused")) return OnRefused(product);
                              Credit(product, result);
                            }),
      framework::WhileAlive(*this, [this, product] { OnRefused(product); }));
}

// Whether another player of this device has paid for the product. A letter informs whoever gets it.
bool PurchaseManager::IsAnothers(const engine::StoreProduct& product) const {
  return !product.buyer.empty() && product.buyer != game_.work.playerWork()->uniqId;
}

// Gives the money back, because the server has refused the receipt. If the player has paid for it, but isn't
// waiting for it any more, a notice on the map reports it.
void PurchaseManager::OnRefused(const engine::StoreProduct& product) {
  spdlog::warn("the server doesn't accept the receipt of {}", product.id);
  store_->GiveBack(product.id);  // the product can then be bought again
  const auto purchase = TakePurchase(product.id);
  if (purchase) Call(purchase->onFailure, FailureReason::BuyWalkStoneFailed);
  if (!IsAnothers(product) && (!purchase || purchase->isLeft))
    game_.work.announces().Enqueue(state::RefusedPurchaseAnnounce{product.title});
}

void PurchaseManager::Reflect(const Result& result) {
  const state::GameWork& work = game_.work;
  work.efficacies().Reflect(result.fieldEfficacies);
  work.wallet().ReflectWalkStone(result.walkStone);
  work.badges().Reflect(result.badge);
  if (result.playerUpdates) work.notes().Reflect(result.playerUpdates->noteRemain);
  work.shopOffers().Reflect(state::ShopOffers::ReflectType::Home, result.products);
  if (result.walkStone && result.walkStone->earned > 0)
    Analytics::LogEarnVirtualCurrency(Analytics::EarnType::Buy, result.walkStone->earned);
  ReflectPaints(map_, result.additionalResults);
}

void PurchaseManager::Credit(const engine::StoreProduct& product, const Result& result) {
  store_->Confirm(product.id);
  Analytics::LogCompleteInAppPurchase(product.id);
  Reflect(result);
  game_.save.account.receiptToken = product.receipt;
  game_.save.account.Save();
  const auto purchase = TakePurchase(product.id);
  if (purchase) Call(purchase->onSuccess, result);
  ui::Waiting::onAnswer.Raise();  // shops on the screen must update even if nobody waits for this purchase
  // If the player no longer waits for the purchase, for example after a restart, the map reports it.
  if (!IsAnothers(product) && (!purchase || purchase->isLeft)) arrived_.push_back(product.title);
}

std::string PurchaseErrorText(PurchaseManager::FailureReason reason) {
  using enum PurchaseManager::FailureReason;
  switch (reason) {
    case Cancel:
      return "";
    case PurchaseProduct:
      return ui::ClientText("ERROR_PURCHASE_EXEPTION");
    case Deferred:
      return ui::ClientText("ERROR_DEFFERD_PURCHASE");
    case OnItsWay:
      return ui::ClientText("ERROR_PURCHASE_ON_ITS_WAY");
    case NoSupportedBilling:
      return ui::ClientText("ERROR_NO_SUPPORTED_BILLING");
    case BuyWalkStoneFailed:
      return ui::ClientText("ERROR_PURCHASE_RECEIPT");
    case OutOfSaleTerm:
      return ui::ClientText("ERROR_GEM_SHOP_SALE_PERIOD");
    default:
      return ui::ClientText("ERROR_PURCHASE_ERROR");
  }
}

}  // namespace app
