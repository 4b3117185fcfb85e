/*
 * Checks what stands on the shelves of each shop room. FillShelves takes the game, a room and a
 * stock of two lists, the products on sale and those sold out, and builds the shelves anew from
 * the current state. So the tests change the bag, the item box, the purchases or the running
 * effects first, then fill the room again and compare titles, prices and the texts that say why
 * something is paused.
 */
#include "screens/shops/shelves.h"

#include <gmock/gmock.h>

#include "framework/clock/time_manager.h"
#include "masterdata/tables/shops.h"
#include "state/game/session/bag.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/item_box.h"
#include "state/game/session/shop_offers.h"
#include "tests/ui/field_dialogs/field_world.h"

namespace screens {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kSpecial[] = "shop_special", kStones[] = "shop_walkstone",
               kAuto[] = "convenient_function_autopaint";

Product MakeProduct(int id, const char* placement, int priority = 0, int limit = 0, int bought = 0) {
  const auto row = std::make_shared<masterdata::OpWalkStoneShopList>();
  row->id = id;
  row->placement = placement;
  row->priority = static_cast<std::int16_t>(priority);
  // A product without a limit gets sale type 0, whatever number of purchases is passed.
  row->saleType = limit > 0 ? 100 : 0;
  row->purchaseLimitNum = static_cast<std::int16_t>(limit);
  row->param3 = "30";
  Product product(row, bought);
  product.nameText = "product " + std::to_string(id);
  product.purchasePrice = 160;
  product.priceString = "￥160";
  return product;
}

std::vector<int> Ids(const std::vector<Product>& products) {
  std::vector<int> ids;
  for (const Product& product : products) ids.push_back(product.id);
  return ids;
}

struct Shelves : ui::DialogWorld {
  Shelves() { engine::Object::Create("time").Add<framework::TimeManager>(); }
  static std::vector<std::string> Titles(const std::vector<Shelf>& shelves) {
    std::vector<std::string> titles;
    for (const Shelf& shelf : shelves) titles.push_back(shelf.title);
    return titles;
  }
  const state::Game& game = ui::AddFieldWorld();
};

// The placement has to match in full, so "shop" finds nothing. Among the products for kStones the
// lowest priority is 1, which 2 and 4 share; with true the highest is taken, 3, which is product
// 5. The special offer has priority 0 but stands elsewhere and doesn't count.
TEST(PickGroup, TakesThoseOfOnePriority) {
  const std::vector<Product> products{MakeProduct(1, kStones, 2), MakeProduct(2, kStones, 1),
                                      MakeProduct(3, kSpecial, 0), MakeProduct(4, kStones, 1),
                                      MakeProduct(5, kStones, 3)};
  EXPECT_THAT(Ids(PickGroup(products, kStones)), ElementsAre(2, 4));
  EXPECT_THAT(Ids(PickGroup(products, kStones, true)), ElementsAre(5));
  EXPECT_THAT(PickGroup(products, "shop"), IsEmpty());
}

TEST_F(Shelves, SpecialOfferStaysWhenItIsBought) {
  const Product once = MakeProduct(1, kSpecial, 1, 1, 1), weekly = MakeProduct(2, kSpecial, 2, 1, 1);
  // The product on sale wins, although its priority number is higher than those of the sold ones.
  const auto open = FillShelves(game, Room::WalkStones, {{MakeProduct(3, kSpecial, 5)}, {once, weekly}});
  EXPECT_THAT(Titles(open), ElementsAre("product 3"));
  EXPECT_FALSE(open[0].offers[0].isSoldOut);
  const auto sold = FillShelves(game, Room::WalkStones, {{}, {once, weekly}});
  // Of the sold ones the highest priority number is shown, 2 and not 1, and it is marked as sold
  // out.
  ASSERT_THAT(Titles(sold), ElementsAre("product 2"));
  EXPECT_TRUE(sold[0].offers[0].isSoldOut);
}

TEST_F(Shelves, NothingOnSaleLeavesARoomEmpty) {
  EXPECT_THAT(FillShelves(game, Room::WalkStones, {}), IsEmpty());
  EXPECT_THAT(FillShelves(game, Room::Notes, {}), IsEmpty());
  // This room has a shelf that doesn't come from the stock.
  EXPECT_THAT(Titles(FillShelves(game, Room::Functions, {})), ElementsAre("どこかのブロック"));
}

TEST_F(Shelves, SellRoomForTheItemBoxUntilThePlayerHasEnough) {
  constexpr int kCloth = 500002000;  // makes room for ten more
  const struct {
    int slots, cloths;
    // A cloth in the bag counts as ten slots already. 285 with one makes 295, below 300, so
    // another is sold; 290 with one makes 300, which is enough.
    bool isSold;
  } kCases[] = {{290, 0, true}, {300, 0, false}, {290, 1, false}, {285, 1, true}, {285, 2, false}};
  for (const auto& [slots, cloths, isSold] : kCases) {
    // The game is shared by the cases, so both numbers are set each time.
    game.work.itemBox().SetMaxInventoryCount(slots);
    game.work.bag().SetCount(kCloth, cloths);
    const auto shelves = FillShelves(game, Room::Items, {});
    const auto cloth = std::ranges::find(shelves, "大きなふろしき", &Shelf::title);
    ASSERT_NE(cloth, shelves.end());
    // An empty text means that it can be bought, any other is the reason why not.
    EXPECT_EQ(cloth->pause.empty(), isSold) << slots << " slots, " << cloths << " cloths";
    EXPECT_EQ(cloth->offers[0].obstacle, cloth->pause);
  }
}

TEST_F(Shelves, ProductWithoutPriceHasNone) {
  Product product = MakeProduct(1, kStones);
  // The price string is still filled in, so it is the number that decides.
  product.purchasePrice = 0;
  EXPECT_EQ(FillShelves(game, Room::WalkStones, {{product}, {}})[0].offers[0].price, "");
}

TEST_F(Shelves, ThingsStandInTheirGroupsUntilTheirLimit) {
  const auto things = FillShelves(game, Room::Items, {});
  EXPECT_THAT(Titles(things), ElementsAre("ひろがるあめ玉3個", "おでかけセット", "大きなふろしき"));
  EXPECT_EQ(things[0].heading, "おでかけに");
  // A heading stands at the first shelf of its group, and the next one in the group has none.
  EXPECT_EQ(things[1].heading, "");
  EXPECT_EQ(things[2].heading, "アイテムボックスに");
  const auto line = things[2].offers[0].service;
  // With a limit of 1 the loop below wouldn't run, and the step just before the limit would go
  // untested.
  ASSERT_GT(line->purchaseLimitNum, 1);
  // Starts at 1 to stop one short of the limit: a limit of 3 gives two purchases here, and the
  // third below takes the shelf away.
  for (int i = 1; i < line->purchaseLimitNum; ++i) game.work.shopOffers().AddPurchase(line->id);
  EXPECT_EQ(FillShelves(game, Room::Items, {}).size(), 3u);
  game.work.shopOffers().AddPurchase(line->id);
  EXPECT_EQ(FillShelves(game, Room::Items, {}).size(), 2u);
}

TEST_F(Shelves, AutoPaintPausesWhileOneRuns) {
  const Stock stock{{MakeProduct(1, kAuto)}, {}};
  EXPECT_EQ(FillShelves(game, Room::Functions, stock)[0].pause, "");
  // The amount comes from param3, which MakeProduct sets to "30".
  EXPECT_EQ(FillShelves(game, Room::Functions, stock)[0].offers[0].amount, "30分");
  constexpr int kHalfAnHour = 5;
  const int now = framework::TimeManager::instance()->GetUnixTime();
  // The effect starts now and lasts 1800 seconds, so it is running when the shelves are filled
  // again.
  game.work.efficacies().Reflect({{network::records::FieldEfficacy{
      .fieldEfficacyDataId = kHalfAnHour, .applied = now, .expire = 1800}}});
  EXPECT_NE(FillShelves(game, Room::Functions, stock)[0].pause, "");
}

}  // namespace
}  // namespace screens
