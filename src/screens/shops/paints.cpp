// Functions of ShopScreen for the two products that paint: the blocks that the player has passed, and a
// random place.
#include "app/analytics/analytics.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_visits.h"
#include "field/world/map.h"
#include "framework/text/numbers.h"
#include "masterdata/tables/shops.h"
#include "network/services/blocks.h"
#include "screens/destinations/boxes.h"
#include "screens/shops/shop_screen.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/notes.h"
#include "state/game/session/wallet.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/direct_purchase_dialog.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/text/block_name.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"

namespace screens {

using framework::GroupDigits;
using framework::WhileAlive;
using ui::ClientText;
using ui::MessageBox;
using ui::TextTag::ReplaceValue;

// ---- Blocks that the player passed

namespace {

// Counts the blocks in purchases that are paid for or wait for approval, but haven't been delivered.
int PaidBlocks(const masterdata::Database& tables) {
  int blocks = 0;
  for (const std::string& id : app::PurchaseManager::instance()->openPurchases()) {
    for (const auto& line : tables.opWalkStoneShopListDictionary()) {
      if (line.productId == id && line.param2 == kBatchPaint) blocks += framework::ReadNumber(line.param3, 0);
    }
  }
  return blocks;
}

std::string PaintedText(const app::PurchaseManager::Result& result, int productId) {
  constexpr char kPainted[] = "paint_reserved.painted";
  const auto& results = result.additionalResults;
  std::string text = ReplaceValue(ClientText("SYSTEM_PAINT_RESERVED_FINISHED"),
                                  results.ContainsKey(kPainted) ? results.at(kPainted) : "0");
  const auto product =
      std::ranges::find(result.products, productId, &network::records::WalkStoneShop::WalkStoneProduct::id);
  if (product != result.products.end() && product->keptCount > 0)
    text += "\n" + ReplaceValue(ClientText("SHOP_BATCH_PAINT_KEPT"), GroupDigits(product->keptCount));
  return text;
}

}  // namespace

void ShopScreen::OfferBatchPaint(const Product& product) {
  const std::string& id = product.masterData->productId;
  const int most = framework::ReadNumber(product.masterData->param3, 0);
  const std::string title = ClientText("SYSTEM_PAINT_RESERVED_TITLE");
  std::make_shared<network::services::Block::ReservedCount>()->Get(
      Request().Answer([=, this](const auto& reserved) {
        const int paid = PaidBlocks(game.tables), count = reserved.count - paid;
        if (reserved.running || (reserved.count > 0 && count <= 0))
          return MessageBox::Show(ClientText("SYSTEM_PAINT_RESERVED_RUNNING"), title);
        if (count <= 0) {
          app::Analytics::LogInAppPurchaseNoReserved(id);
          return MessageBox::Show(ClientText("SYSTEM_PAINT_RESERVED_NO_RESERVED"), title);
        }
        const std::string price = product.realMoneyPriceString();
        std::string text = ReplaceValue(ClientText("SYSTEM_PAINT_RESERVED_CONFIRM"), GroupDigits(count),
                                        price, GroupDigits(most));
        if (most > count) text += "\n" + ClientText("SYSTEM_PAINT_RESERVED_REST");
        ui::DirectPurchaseDialog::Show(title, text, price,
                                       WhileAlive(*this,
                                                  [=, this] {
                                                    Buy(product, [=, id = product.id](const auto& result) {
                                                      MessageBox::Show(PaintedText(result, id), title,
                                                                       MessageBox::kFanfare);
                                                    });
                                                  }),
                                       [id] { app::Analytics::LogCancelInAppPurchase(id); });
      }));
}

// ---- A random place

std::string NearestNames(const std::string& names) {
  const std::string own = ui::LastBlockName(names);
  const std::string around = ui::LastBlockName(names.substr(0, names.rfind(own)));
  return around.empty() ? own : ReplaceValue(ClientText("PLACE_WITHIN"), own, around);
}

void ShopScreen::OfferRandomPlace(const Service& service) {
  ui::UseWalkStoneDialog::Show({.mode = ui::UseWalkStoneDialog::Mode::RandomPaint,
                                .requiredWalkStone = service->purchasePrice,
                                .onClickUse = WhileAlive(*this, [this] { DrawRandomPlace(); }),
                                .onClickBuy = WhileAlive(*this, [this] { Visit(WalkStoneShop()); })});
}

void ShopScreen::DrawRandomPlace() {
  const auto product = game.tables.GetOpItemShopList("random_state_all");
  const std::string name =
      product ? ui::LocalizeManager::instance()->GetServerText(product->nameTextId) : std::string();
  const auto request =
      Request({.done = "LOG_LATE_RANDOM_PLACE", .subject = ui::TextTag::RemoveWordWrapTags(name)});
  map.city->visits().BuyGacha(request.Answer(
                                  [&work = game.work](const auto& reply) -> std::string {
                                    if (!reply.random) return "";
                                    work.notes().Reflect(std::nullopt, reply.random->recentNotes);
                                    return NearestNames(reply.random->name);
                                  },
                                  [this](const auto& reply) { OnDrawn(reply.random); }),
                              request.Refusal([this] {
                                MessageBox::ShowYesNo(ClientText("GACHA_ALL_RETRY_MESSAGE"),
                                                      ClientText("GACHA_ALL_RETRY_TITLE"),
                                                      WhileAlive(*this, [this] { DrawRandomPlace(); }),
                                                      nullptr, MessageBox::kGachaRetryConfirm);
                              }));
}

// Opens the box with the place. If no place was found, the walk stones are spent anyway, and the player is
// told how many are left.
void ShopScreen::OnDrawn(const std::optional<RandomPlace>& place) {
  if (place) {
    visit.randomPlace = place;
    return Visit(GachaBoxOpening{.place = place});
  }
  game.work.GetWalkStone(Request().Answer([this] {
    MessageBox::Show(ReplaceValue(ClientText("GACHA_ALL_NO_PLACE"),
                                  GroupDigits(static_cast<double>(game.work.wallet().walkStone()))),
                     ClientText("SYSTEM_DIALOG_ATTENTION"), MessageBox::kWarning);
  }));
}

}  // namespace screens
