// The two offers of the shop that paint: what the player passed, and a place somewhere.
#include "app/analytics/analytics.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_visits.h"
#include "framework/text/numbers.h"
#include "network/services/blocks.h"
#include "screens/shops/shop_screen.h"
#include "state/game/game_work.h"
#include "state/game/session/notes.h"
#include "state/game/session/wallet.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/direct_purchase_dialog.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/text/text_tag.h"

namespace screens {

using framework::GroupDigits;
using framework::WhileAlive;
using ui::ClientText;
using ui::MessageBox;
using ui::TextTag::ReplaceValue;

// ---- Blocks that the player passed

void ShopScreen::OfferBatchPaint(const Product& product) {
  const std::string& id = product.masterData->productId;
  const int most = framework::ReadNumber(product.masterData->param3, 0);
  const std::string title = ClientText("SYSTEM_PAINT_RESERVED_TITLE");
  std::make_shared<network::services::Block::ReservedCount>()->Get(
      Request().Answer([=, this](const auto& reserved) {
        if (reserved.running) return MessageBox::Show(ClientText("SYSTEM_PAINT_RESERVED_RUNNING"), title);
        if (reserved.count <= 0) {
          app::Analytics::LogInAppPurchaseNoReserved(id);
          return MessageBox::Show(ClientText("SYSTEM_PAINT_RESERVED_NO_RESERVED"), title);
        }
        const std::string price = product.realMoneyPriceString();
        const auto say = [](const char* textId, int blocks, auto... values) {
          return ReplaceValue(ClientText(textId), GroupDigits(blocks), values...);
        };
        const std::string painted = say("SYSTEM_PAINT_RESERVED_FINISHED", std::min(reserved.count, most));
        ui::DirectPurchaseDialog::Show(
            title, say("SYSTEM_PAINT_RESERVED_CONFIRM", reserved.count, price, GroupDigits(most)), price,
            WhileAlive(*this,
                       [=, this] {
                         Buy(product,
                             [=] { MessageBox::Show(painted, title, MessageBox::FANFARE_PARAMETER); });
                       }),
            [id] { app::Analytics::LogCancelInAppPurchase(id); });
      }));
}

// ---- A place that chance chooses

void ShopScreen::OfferRandomPlace(const Service& service) {
  ui::UseWalkStoneDialog::Show({.mode = ui::UseWalkStoneDialog::Mode::RandomPaint,
                                .requiredWalkStone = service->purchasePrice,
                                .onClickUse = WhileAlive(*this, [this] { DrawRandomPlace(); }),
                                .onClickBuy = WhileAlive(*this, [this] { Visit("WalkStoneShop"); })});
}

void ShopScreen::DrawRandomPlace() {
  const auto request = Request();
  field::CityBlockManager::instance()->visits().BuyGacha(
      request.Answer(
          [&work = m_Game.work](const auto& reply) {
            if (reply.random) work.notes().Reflect(std::nullopt, reply.random->recentNotes);
          },
          [this](const auto& reply) { OnDrawn(reply.random); }),
      request.Answer([this] {
        MessageBox::ShowYesNo(ClientText("GACHA_ALL_RETRY_MESSAGE"), ClientText("GACHA_ALL_RETRY_TITLE"),
                              WhileAlive(*this, [this] { DrawRandomPlace(); }), nullptr,
                              MessageBox::GACHA_RETRY_CONFIRM_PARAMETER);
      }));
}

// The stones are spent. Without a place there is nothing to show, but the player should know what is left.
void ShopScreen::OnDrawn(const std::optional<RandomPlace>& place) {
  if (place) {
    m_RandomPlace = place;
    return Visit("GachaBoxOpening", {{"Result", *place}});
  }
  m_Game.work.GetWalkStone(Request().Answer([this] {
    MessageBox::Show(ReplaceValue(ClientText("GACHA_ALL_NO_PLACE"),
                                  GroupDigits(static_cast<double>(m_Game.work.wallet().walkStone()))),
                     ClientText("SYSTEM_DIALOG_ATTENTION"), MessageBox::WARNING_PARAMETER);
  }));
}

}  // namespace screens
