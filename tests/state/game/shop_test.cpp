#include <gmock/gmock.h>

#include "masterdata/forms/message.h"
#include "masterdata/forms/text.h"
#include "masterdata/store/folder_source.h"
#include "state/game/session/shop_offers.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/network/services/player.h"
#include "tests/state/game/add_game.h"

namespace {

using state::ShopOffers;
using state::ShopProduct;
using testing::ElementsAre;
using testing::IsEmpty;

std::vector<int> Ids(const std::vector<ShopProduct>& products) {
  std::vector<int> ids;
  for (const auto& product : products) ids.push_back(product.id);
  return ids;
}

// Fills the shop with given master data, for a player with given purchases.
struct Shelves : GameClient {
  Shelves() { clock.SetUnixTimeMillisecond(1'000'000); }
  state::ShopStock Fill(const std::string& rows, const ShopOffers::Bought& bought = {}) {
    const std::string columns =
        "id\tplacement\tsortNum\tpriority\tpurchaseLimitNum\tsaleStart\tsaleEnd\tparam1\tparam2\tparam3\tname"
        "TextId\n";
    game.tables.LoadMasterData();
    tables.Answer(
        "OpWalkStoneShopList.pbf",
        masterdata::WriteMessage(masterdata::ReadText<masterdata::OpWalkStoneShopList>(columns + rows)));
    return game.work.shopOffers().Reflect(ShopOffers::ReflectType::Home, bought);
  }
  FakeSource tables;
  state::Game& game = AddGame(save, {tables, tables, nullptr});
};

TEST(Shop, Shelves) {
  Shelves shop;
  const auto sell = [&](const std::string& rows) { return Ids(shop.Fill(rows).sell); };
  EXPECT_THAT(sell("1\ta\t2\n2\ta\t1\n3\tb\t2\n"), ElementsAre(2, 1, 3)) << "in the order of the shelf";
  EXPECT_THAT(sell("1\ta\t1\t5\n2\ta\t1\t2\n"), ElementsAre(2)) << "the lower priority takes the place";
  EXPECT_THAT(sell("1\ta\t1\t2\n2\ta\t1\t5\n"), ElementsAre(1, 2));
  EXPECT_THAT(sell("1\ta\t1\t0\t0\t1000\t1000\n2\ta\t2\t0\t0\t1001\n3\ta\t3\t0\t0\t0\t999\n"), ElementsAre(1))
      << "now is 1000";

  const auto offer = shop.Fill("1\ta\t1\t0\t3\n2\tb\t2\t0\t0\n3\tc\t3\t0\t3\n", {{1, 3}, {2, 99}});
  EXPECT_THAT(Ids(offer.sell), ElementsAre(2, 3));
  EXPECT_THAT(Ids(offer.soldOut), ElementsAre(1));
}

TEST(Shop, WhatALineSays) {
  Shelves shop;
  services::gameHooks.serverText = [](int id) { return "text " + std::to_string(id); };
  network::hooks.clientText = [](const std::string&) { return "You got [VALUE:0]!"; };
  auto products =
      shop.Fill("1\ta\t1\t0\t0\t0\t0\tcurrency\t80\t20\t5\n2\ta\t2\t0\t0\t0\t0\tefficacy\t7,12\n").sell;
  services::gameHooks = {};
  EXPECT_EQ(products[0].walkStoneNum, "80");
  EXPECT_EQ(products[0].freeWalkStoneNum, "20");
  EXPECT_EQ(products[0].purchasedText, "You got text 5!");
  EXPECT_THAT(products[0].multipleFieldEfficacyIds(), IsEmpty());
  EXPECT_THAT(products[1].multipleFieldEfficacyIds(), ElementsAre(7, 12));
  EXPECT_THROW(products[0].realMoneyPriceString(), std::logic_error) << "it costs nothing";
}

TEST(Shop, BuyingFromTheServer) {
  Player game;
  game.SignUp();
  masterdata::FolderSource tables(MASTERDATA_FOLDER);
  ShopOffers& offers = AddGame(game.save, {tables, tables, nullptr}).work.shopOffers();
  const auto sells = [&](int id) {
    const auto stock = game.Ask<state::ShopStock>(
        [&](auto then) { offers.Fetch(ShopOffers::ReflectType::WalkStoneShop, then); });
    return testing::Value(Ids(stock.sell), testing::Contains(id));
  };
  EXPECT_TRUE(sells(1));
  const std::string receipt = R"({"productId":"walkmap.start","transactionId":"1"})";
  game.server.Misbehave({.path = "/my/walkStonesShop", .status = 503});  // so the receipt must be sent again
  const auto bought = game.Ask<records::WalkStoneShop::PurchaseResult>([&](auto then) {
    std::make_shared<services::MyWalkStonesShop>()->Post({"walkmap.start", receipt, 30}, then);
  });
  EXPECT_EQ(bought.walkStone->paidWalkStone, "80");
  EXPECT_EQ(bought.walkStone->earned, 200);
  EXPECT_FALSE(sells(1)) << "once for each player";

  for (const char* forged : {"", "[]", R"({"productId":"walkmap.start"})", receipt.c_str()}) {
    game.Do([&](auto then) {
      std::make_shared<services::MyWalkStonesShop>()->Post({"walkmap.stones6100", forged, 30}, nullptr, then);
    });
  }
}

}  // namespace
