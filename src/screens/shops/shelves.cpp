#include "screens/shops/shelves.h"

#include <fmt/format.h>

#include <algorithm>
#include <tuple>

#include "framework/text/numbers.h"
#include "masterdata/tables/efficacies.h"
#include "masterdata/tables/shops.h"
#include "state/game/game.h"
#include "state/game/session/bag.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/item_box.h"
#include "state/game/session/notes.h"
#include "state/game/session/shop_offers.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"
#include "ui/text/time_left.h"

namespace screens {

using framework::GroupDigits;
using framework::ReadNumber;
using ui::ClientText;
using ui::TextTag::ReplaceValue;
using ui::theme::Icon;

namespace {

struct ShelfKind {
  Room room;
  const char* placement;
  Icon icon;
  // Null: the shelf has a single offer, whose own texts are shown.
  const char *titleId = nullptr, *aboutId = nullptr, *amountId = nullptr;
  bool showsSoldOut = false;  // shows offers that are sold out, if there are no others
  bool showsPacks = false;    // each offer has its own picture
  bool isTime = false;        // the amounts are minutes
};
constexpr ShelfKind kShelves[] = {
    {.room = Room::WalkStones, .placement = "shop_special", .icon = Icon::Gift, .showsSoldOut = true},
    {Room::WalkStones, "shop_walkstone", Icon::Stone, "SHOP_STONES", "SHOP_STONES_ABOUT",
     "WALK_STONE_SHOP_SALE_COUNT", false, true},
    {Room::Functions, "convenient_function_paint_reserved", Icon::Brush, "SYSTEM_PAINT_RESERVED_TITLE",
     "SHOP_BATCH_PAINT_ABOUT", "CONVENIENT_FUNCTION_BATCH_PAINT_BLOCKS"},
    {.room = Room::Functions,
     .placement = "convenient_function_autopaint",
     .icon = Icon::Clock,
     .titleId = "SHOP_AUTO_PAINT",
     .aboutId = "SHOP_AUTO_PAINT_ABOUT",
     .isTime = true},
    {Room::Notes, "note", Icon::Note},
};

std::string Banner(const char* kind, int id) { return id > 0 ? fmt::format("{}_{:09}", kind, id) : ""; }
std::string BannerOf(const Product& product) { return Banner("Banner", product.masterData->bannerId); }
std::string SaleBannerOf(const Product& product) {
  return Banner("SaleBanner", product.masterData->saleBannerId);
}

std::string ServerText(int id) { return ui::LocalizeManager::instance()->GetServerText(id); }

bool IsSoldOut(const Product& product) {
  return product.masterData->saleType != 0 && product.purchaseCount >= product.masterData->purchaseLimitNum;
}

// Returns the amount that a product contains: walk stones, blocks or time.
std::string AmountOf(const Product& product, const ShelfKind& kind) {
  if (kind.isTime) return ui::DurationText(ReadNumber<std::int64_t>(product.masterData->param3, 0));
  if (kind.amountId == nullptr) return "";
  const auto read = [](const std::string& text) { return ReadNumber<std::int64_t>(text, 0); };
  const bool isStones = product.productType == "currency";
  const std::int64_t amount = isStones ? read(product.walkStoneNum) + read(product.freeWalkStoneNum)
                                       : read(product.masterData->param3);
  return ReplaceValue(ClientText(kind.amountId), GroupDigits(static_cast<double>(amount)));
}

Offer OfferOf(const Product& product, const ShelfKind& kind) {
  const int deal = product.masterData->tooltipTextId;
  const bool isSoldOut = IsSoldOut(product);
  return {.amount = AmountOf(product, kind),
          .price = product.purchasePrice > 0 ? product.realMoneyPriceString() : "",
          .deal = deal > 0 ? ServerText(deal) : "",
          .isSoldOut = isSoldOut,
          .obstacle = isSoldOut ? ClientText("GEM_SHOP_UPPER_LIMIT") : "",
          .product = product};
}

std::optional<Shelf> FillShelf(const ShelfKind& kind, const Stock& stock) {
  auto products = PickGroup(stock.sell, kind.placement);
  if (products.empty() && kind.showsSoldOut) products = PickGroup(stock.soldOut, kind.placement, true);
  if (products.empty()) return std::nullopt;
  const bool isOne = kind.titleId == nullptr;
  if (isOne) products.erase(products.begin() + 1, products.end());
  Shelf shelf{.icon = kind.icon,
              .banner = kind.showsPacks ? "" : BannerOf(products[0]),
              .sale = kind.showsPacks ? "" : SaleBannerOf(products[0]),
              .title = isOne ? products[0].nameText : ClientText(kind.titleId),
              .about = isOne ? products[0].descriptionText : ClientText(kind.aboutId),
              .helpArticleId = products[0].masterData->helpArticleId};
  if (const int kept = products[0].keptCount; kept > 0)
    shelf.about += "\n" + ReplaceValue(ClientText("SHOP_BATCH_PAINT_KEPT"), GroupDigits(kept));
  for (const Product& product : products) {
    shelf.offers.push_back(OfferOf(product, kind));
    if (!kind.showsPacks) continue;
    shelf.offers.back().picture = BannerOf(product);
    shelf.offers.back().sale = SaleBannerOf(product);
  }
  return shelf;
}

void Pause(Shelf& shelf, const std::string& why) {
  shelf.pause = why;
  for (Offer& offer : shelf.offers) offer.obstacle = why;
}

Shelf ShelfFor(const Service& service, Icon icon) {
  const Offer offer{.price = GroupDigits(service->purchasePrice), .service = service};
  return {.icon = icon, .title = offer.name(), .about = offer.description(), .offers = {offer}};
}

bool IsForItemBox(const state::RewardWork& thing) {
  const auto item = thing.itemWork();
  return item != nullptr && item->kind1 == masterdata::ItemKind1::InventoryExpansion;
}

// Returns the shelves of items for walk stones, group by group.
std::vector<Shelf> FillItems(const state::Game& game) {
  auto lines = game.tables.opItemShopListDictionary().Where([&](const masterdata::OpItemShopList& line) {
    return !masterdata::ItemsOf(line).empty() && !game.work.shopOffers().IsGone(line);
  });
  const auto groupOf = [&](const Service& line) {
    return game.tables.GetOpItemShopGroupList(line->shopGroupId);
  };
  std::ranges::stable_sort(lines, {}, [&](const Service& line) {
    const auto group = groupOf(line);
    return std::tuple(group ? group->sortNum : 0, line->shopGroupId, line->sortNum);
  });
  std::vector<Shelf> shelves;
  int shown = 0;  // group whose heading was added last
  for (const Service& line : lines) {
    const auto items = masterdata::ItemsOf(*line);
    Shelf& shelf = shelves.emplace_back(ShelfFor(line, Icon::Bag));
    if (const auto group = groupOf(line); group && group->id != shown) {
      shelf.heading = ServerText(group->textId);
      shown = group->id;
    }
    if (items.size() != 1) continue;
    shelf.thing = std::make_shared<state::RewardWork>(game.tables, items[0].itemId, items[0].count);
    const state::ItemBox& box = game.work.itemBox();
    const auto* held = game.work.bag().Find(items[0].itemId);
    if (IsForItemBox(*shelf.thing) &&
        box.GetExpansionItemCount(items[0].itemId) <= (held != nullptr ? held->bagCount : 0))
      Pause(shelf, ClientText(box.isAsLargeAsItGets() ? "ITEM_BOX_ADD_SLOT_FAIL" : "ITEM_BOX_HAS_ENOUGH"));
  }
  return shelves;
}

}  // namespace

std::string Offer::name() const { return product ? product->nameText : ServerText(service->nameTextId); }
std::string Offer::description() const {
  return product ? product->descriptionText : ServerText(service->descriptionTextId);
}

bool IsPaintingByItself(const state::GameWork& work) {
  return work.efficacies().IsRunning(masterdata::EfficacyKind::AutoPaint);
}

std::vector<Shelf> FillShelves(const state::Game& game, Room room, const Stock& stock) {
  std::vector<Shelf> shelves;
  for (const ShelfKind& kind : kShelves) {
    if (kind.room != room) continue;
    auto shelf = FillShelf(kind, stock);
    if (!shelf) continue;
    if (kind.placement == std::string_view("convenient_function_autopaint") && IsPaintingByItself(game.work))
      Pause(*shelf, ClientText("SHOP_AUTO_PAINT_RUNNING"));
    if (room == Room::Notes)
      shelf->about +=
          "\n" + ReplaceValue(ClientText("SHOP_NOTES_LEFT"), GroupDigits(game.work.notes().remainCount()));
    shelves.push_back(std::move(*shelf));
  }
  if (room == Room::Functions) {
    if (const Service place = game.tables.GetOpItemShopList("random_state_all"))
      shelves.emplace_back(ShelfFor(place, Icon::Place)).banner = "Banner_GachaAll";
  }
  if (room == Room::Items) shelves = FillItems(game);
  return shelves;
}

}  // namespace screens
