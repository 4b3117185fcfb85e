#include "screens/shops/shop_screen.h"

#include "app/analytics/analytics.h"
#include "engine/canvas/toggle.h"
#include "masterdata/tables/shops.h"
#include "network/services/resource.h"
#include "screens/destinations/home.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/wallet.h"
#include "ui/dialogs/message_box.h"
#include "ui/items/item_use.h"

namespace screens {

using ui::ClientText;
using ui::MessageBox;
using ui::SoundSetting;

// ---- Opening

void ShopScreen::Bootstrap(std::any& parameters, bool forward) {
  ScreenWith::Bootstrap(parameters, forward);
  if (visit.randomPlace) return;
  if (visit.objective == ConvenientFunction::Objective::Note) room_ = m_Shop->rooms.size() - 1;
  const auto finish = [this] { isLoaded_ = true; };
  const bool hasThings = std::ranges::count(m_Shop->rooms, Room::Items) > 0;
  Load([this, finish, hasThings] {
    if (hasThings) return game.work.shopOffers().FetchThings(Request().Answer(finish));
    finish();
  });
}

// After the box with a random place was opened, returns to the map, which then shows the place.
bool ShopScreen::IsReady() {
  if (const auto& place = visit.randomPlace) {
    Back<Home>([&](Home& home) {
      home.fieldMode = FieldMode::Normal;
      if (place->center) home.randomPlace = {place->center->lat, place->center->lng};
    });
  }
  return isLoaded_;
}

void ShopScreen::SetUp() {
  m_Page->onBuy = [this](const Offer& offer) { OnClickBuy(offer); };
  m_Page->onLook = [this](const Offer& offer) { ShowContents(offer); };
  if (!m_Page->m_Tabs.empty()) m_Page->m_Tabs[room_]->Set(true);
}

// Shows the shelves. `Look` also marks new offers as seen.
void ShopScreen::ShowState() {
  stock_ = game.work.shopOffers().Look(m_Shop->offers);
  ShowShelves(true);
}

void ShopScreen::Renew() {
  game.work.shopOffers().Fetch(m_Shop->offers,
                               framework::WhileAlive(*this, [this](const Stock&) { ShowState(); }));
}

void ShopScreen::OnUpdate() {
  if (!game.work.isEnabled()) return;
  m_Page->m_TextWalkStone->RunTo(game.work.wallet().walkStone());
  const bool isPainting = IsPaintingByItself(game.work);
  if (std::exchange(isPainting_, isPainting) && !isPainting) ShowShelves(true);
}

// ---- The shelves

void ShopScreen::Load(std::function<void()> then) {
  game.work.shopOffers().Fetch(m_Shop->offers,
                               Request().Answer([then = std::move(then)](const Stock&) { then(); }));
}

void ShopScreen::ShowShelves(bool staysThere) {
  m_Page->Show(FillShelves(game, m_Shop->rooms[room_], stock_), staysThere);
}

void ShopScreen::OnClickTab(std::size_t tab) {
  if (std::exchange(room_, tab) == tab) return;
  SoundSetting::PlaySound(SoundSetting::Type::Decide);
  SoundSetting::PlaySound(SoundSetting::Type::SubMenuOpen);
  ShowShelves(false);
}

void ShopScreen::OnClickBuy(const Offer& offer) {
  if (!offer.product) {
    // Waits for earlier requests that may change the walk stones. Does nothing if the player leaves the shop
    // meanwhile.
    return ui::WhenSettled(network::services::kPurse, framework::WhileAlive(*this, [this, offer] {
                             if (masterdata::ItemsOf(*offer.service).empty()) {
                               OfferRandomPlace(offer.service);
                             } else {
                               OfferItems(offer);
                             }
                           }));
  }
  const Product& product = *offer.product;
  app::Analytics::LogOpenInAppPurchase(product.masterData->productId);
  if (product.masterData->param2 == kBatchPaint) return OfferBatchPaint(product);
  Buy(product, [text = product.purchasedText](const auto&) {
    MessageBox::Show(text, ClientText("SYSTEM_DIALOG_INFORMATION"), MessageBox::kFanfare);
  });
}

// ---- For money

// Buys a product for money, if it is still on sale. While the result of the last payment is unknown, the
// player must not pay again.
void ShopScreen::Buy(const Product& product, const OnBought& onBought) {
  if (const auto why = app::PurchaseManager::instance()->WhyOpen(product.masterData->productId))
    return OnFailed(*why);
  Load([this, id = product.id, onBought] {
    const auto found = std::ranges::find(stock_.sell, id, &Product::id);
    if (found != stock_.sell.end()) return Pay(*found, onBought);
    OnFailed(Failure::OutOfSaleTerm);
  });
}

void ShopScreen::Pay(const Product& product, const OnBought& onBought) {
  using Result = app::PurchaseManager::Result;
  const std::string id = product.masterData->productId;
  const auto request = Request({.onLeft = [] { app::PurchaseManager::instance()->Leave(); }});
  app::PurchaseManager::instance()->PurchaseProduct(id, request.Answer([onBought](const Result& result) {
    SoundSetting::PlaySound(SoundSetting::Type::Money);
    onBought(result);
  }),
                                                    request.Answer(
                                                        [id](Failure reason) {
                                                          if (reason == Failure::Cancel)
                                                            app::Analytics::LogCancelInAppPurchase(id);
                                                        },
                                                        [this](Failure reason) { OnFailed(reason); }));
}

void ShopScreen::OnFailed(Failure reason) {
  const std::string text = app::PurchaseErrorText(reason);
  if (!text.empty()) MessageBox::Show(text, ClientText("SYSTEM_DIALOG_ATTENTION"), MessageBox::kWarning);
}

}  // namespace screens
