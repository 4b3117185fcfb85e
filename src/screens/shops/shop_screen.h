#pragma once

#include "app/help_desk/help_desk.h"
#include "app/purchases/purchase_manager.h"
#include "screens/destinations/shops.h"
#include "screens/kit/screen.h"
#include "screens/shops/shop_page.h"
#include "state/game/session/shop_offers.h"

namespace screens {

// The properties in which the two shops differ.
struct Shop {
  const char *name, *titleId;
  app::HelpDesk::Placement help;
  state::ShopOffers::ReflectType offers;
  std::vector<Room> rooms;
  std::vector<const char*> tabTextIds{};
};

// Sells walk stones on one screen, and convenient functions on another. A purchase for money is confirmed in
// the store, one for walk stones in the shop.
class ShopScreen : public ScreenWith<ConvenientFunction> {
 public:
  using ScreenWith::ScreenWith;

  // -- Parts of the template
  engine::Wired<ShopPage> m_Page{"m_Page"};
  const Shop* m_Shop = nullptr;
  void OnClickTab(std::size_t tab);

  void Bootstrap(std::any& parameters, bool forward) override;
  void OnUpdate() override;

 protected:
  bool IsReady() override;
  void SetUp() override;
  void ShowState() override;
  void Renew() override;

 private:
  using Failure = app::PurchaseManager::FailureReason;
  using RandomPlace = network::records::Block::Random;

  void Load(std::function<void()> then);
  void ShowShelves(bool staysThere);
  void OnClickBuy(const Offer& offer);
  void ShowContents(const Offer& offer);

  // -- For money
  using OnBought = std::function<void(const app::PurchaseManager::Result&)>;
  void Buy(const Product& product, const OnBought& onBought);
  void Pay(const Product& product, const OnBought& onBought);
  void OnFailed(Failure reason);
  void OfferBatchPaint(const Product& product);

  // -- For walk stones
  void OfferItems(const Offer& offer);
  void BuyItems(const Offer& offer);
  void OfferRandomPlace(const Service& service);
  void DrawRandomPlace();
  void OnDrawn(const std::optional<RandomPlace>& place);

  std::size_t room_ = 0;
  Stock stock_;
  bool isLoaded_ = false, isPainting_ = false;
};

// Returns a block's name with that of the area around it, because a single name says little about a place
// that may be anywhere in Japan.
std::string NearestNames(const std::string& names);

void AddShopScreens(state::Game& game, const field::Map& map);

}  // namespace screens
