// Functions of ShopScreen that show what a product contains, and sell items for walk stones.
#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "masterdata/tables/shops.h"
#include "network/services/shops.h"
#include "screens/shops/shop_screen.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/items/item_work.h"
#include "state/game/session/bag.h"
#include "state/game/session/notes.h"
#include "state/game/session/wallet.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/item_box_expansion_dialog.h"
#include "ui/field_dialogs/purchase_window.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/text/text_tag.h"

namespace screens {

using framework::ReadNumber;
using framework::WhileAlive;
using state::QuestIconKind;
using state::RewardWork;
using ui::ClientText;
using ui::MessageBox;
using Parts = std::vector<ui::PurchaseWindow::Part>;

namespace {

Parts PartsOf(const state::Game& game, const Product& product) {
  const auto some = [](QuestIconKind kind, int count, std::int64_t held) {
    return Parts{{std::make_shared<RewardWork>(kind, 0, count), held}};
  };
  if (product.productType == "currency") {
    const int stones = ReadNumber(product.walkStoneNum, 0) + ReadNumber(product.freeWalkStoneNum, 0);
    return some(QuestIconKind::WalkStone, stones, game.work.wallet().walkStone());
  }
  if (product.masterData->placement == "note")
    return some(QuestIconKind::Note, ReadNumber(product.masterData->param2, 0),
                game.work.notes().remainCount());
  return {};  // all other products only have an effect, and contain nothing
}

Parts PartsOf(const state::Game& game, const Service& service) {
  Parts parts;
  for (const auto& [id, count] : masterdata::ItemsOf(*service)) {
    const auto thing = std::make_shared<RewardWork>(game.tables, id, count);
    const auto* held = game.work.bag().Find(id);
    if (thing->itemWork() == nullptr) continue;
    parts.push_back({thing, held != nullptr ? held->bagCount : 0, thing->itemWork()->limitCount});
  }
  return parts;
}

bool HasTooMany(const Parts& parts) {
  return std::ranges::any_of(parts, [](const auto& part) { return part.isTooMany(); });
}

void OnRefused(state::GameWork::PurchaseFailure reason) {
  using enum network::services::PurchaseFailure;
  if (reason == NoInventorySpace) return ui::ItemBoxExpansionDialog::OfferRoom();
  const char* textId = reason == NoItemSpace          ? "ERROR_GEM_SHOP_STACK_OVER_SET"
                       : reason == NotEnoughWalkStone ? "ERROR_GEM_SHOP_SHORT_GEM"
                                                      : "ERROR_GEM_SHOP_SALE_PERIOD";
  MessageBox::Show(ClientText(textId), ClientText("SYSTEM_DIALOG_ATTENTION"), MessageBox::kWarning);
}

}  // namespace

void ShopScreen::ShowContents(const Offer& offer) {
  const Parts parts = offer.product ? PartsOf(game, *offer.product) : PartsOf(game, offer.service);
  const char* tooMany =
      parts.size() == 1 ? "ERROR_GEM_SHOP_STACK_OVER_SINGLE" : "ERROR_GEM_SHOP_STACK_OVER_SET";
  ui::PurchaseWindow::Show({.name = offer.name(),
                            .description = offer.description(),
                            .parts = parts,
                            .obstacle = HasTooMany(parts) ? ClientText(tooMany) : offer.obstacle,
                            .price = offer.price,
                            .isForWalkStones = !offer.product,
                            .onClickBuy = WhileAlive(*this, [this, offer] { OnClickBuy(offer); })});
}

// Offers items for walk stones. If the player already has too many, the window with the contents says so
// instead.
void ShopScreen::OfferItems(const Offer& offer) {
  if (HasTooMany(PartsOf(game, offer.service))) return ShowContents(offer);
  ui::UseWalkStoneDialog::Show({.mode = ui::UseWalkStoneDialog::Mode::BuyItems,
                                .requiredWalkStone = offer.service->purchasePrice,
                                .onClickUse = WhileAlive(*this, [this, offer] { BuyItems(offer); }),
                                .onClickBuy = WhileAlive(*this, [this] { Visit(WalkStoneShop()); }),
                                .productName = offer.name()});
}

void ShopScreen::BuyItems(const Offer& offer) {
  const auto request = Request({.done = "LOG_PURCHASE",
                                .refused = "LOG_PURCHASE_REFUSED",
                                .subject = ui::TextTag::RemoveWordWrapTags(offer.name())});
  const auto count = [&work = game.work, id = offer.service->id] { work.shopOffers().AddPurchase(id); };
  const auto tell = [name = offer.name()] {
    ui::SoundSetting::PlaySound(ui::SoundSetting::Type::Money);
    MessageBox::Show(ui::TextTag::ReplaceValue(ClientText("GEM_SHOP_EXCHANGE_ITEM_SUCCESS"), name),
                     ClientText("SYSTEM_DIALOG_INFORMATION"), MessageBox::kFanfare);
  };
  game.work.BuyItem(offer.service->productId, 1, request.Answer(count, tell), request.Refusal(OnRefused));
}

}  // namespace screens
