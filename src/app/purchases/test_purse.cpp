#include "app/purchases/test_purse.h"

#include <fmt/format.h>

#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/shops.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/text/localize_manager.h"

namespace app {

using engine::Store;
using ui::ClientText;

namespace {

struct Card {
  Store::Payment payment;
  const char* textId;
};
constexpr Card kCards[] = {{Store::Payment::Paid, "TEST_PURSE_PAID"},
                           {Store::Payment::Refused, "TEST_PURSE_REFUSED"},
                           {Store::Payment::Waiting, "TEST_PURSE_WAITING"},
                           {Store::Payment::Forged, "TEST_PURSE_FORGED"}};

}  // namespace

void TestPurse::Show(const engine::StoreProduct& product, OnAnswer onAnswer) {
  auto& window = Make<TestPurse>();
  window.onAnswer_ = std::move(onAnswer);
  ui::ShowMarkedUp(*window.m_TextName, product.title);
  window.m_TextPrice->SetText(product.priceText);
  window.ShowCard();
  window.Open();
}

void TestPurse::ShowCard() { m_TextCard->SetText(ClientText(kCards[card_].textId)); }

void TestPurse::OnClickCard() {
  card_ = (card_ + 1) % std::size(kCards);
  ShowCard();
}

void TestPurse::Answer(Store::Payment payment) {
  Decide([this, payment] { std::exchange(onAnswer_, nullptr)(payment); });
}
void TestPurse::OnClickPay() { Answer(kCards[card_].payment); }
void TestPurse::OnClickCancel() { Answer(Store::Payment::Cancelled); }

// Cancels the payment if the window closes without an answer.
void TestPurse::OnDestroy() {
  Dialog::OnDestroy();
  framework::Call(std::exchange(onAnswer_, nullptr), Store::Payment::Cancelled);
}

void AddTestPurse() {
  using namespace ui;
  AddDialog<TestPurse>({.icon = ui::theme::Icon::Shop}, [](TestPurse& w, DialogFrame& f) {
    w.m_TextName = f.AddTitle();
    w.m_TextPrice = f.AddText(0, nullptr, ui::theme::kTitleSize);
    f.AddText(0, "TEST_PURSE_ABOUT", ui::theme::kSmallSize);
    w.m_TextCard = f.AddWideButton(nullptr, ui::kFurther, [&w] { w.OnClickCard(); }).label;
    f.AddButton("SYSTEM_BUTTON_CANCEL", ui::theme::ButtonStyle::Secondary, [&w] { w.OnClickCancel(); });
    f.AddButton("TEST_PURSE_PAY", ui::theme::ButtonStyle::Primary, [&w] { w.OnClickPay(); });
  });
}

Store::Shop DesktopShop(const masterdata::Database& tables) {
  const auto offer = [&tables](const std::string& id) -> std::optional<engine::StoreProduct> {
    const auto text = [](int textId) { return ui::LocalizeManager::instance()->GetServerText(textId); };
    for (const auto& row : tables.opWalkStoneShopListDictionary()) {
      if (row.productId != id) continue;
      return engine::StoreProduct{.id = id,
                                  .title = text(row.nameTextId),
                                  .description = text(row.descriptionTextId),
                                  .price = static_cast<double>(row.androidPriceYen),
                                  .currency = "JPY",
                                  .priceText = "￥" + framework::GroupDigits(row.androidPriceYen),
                                  .transactionId = "",
                                  .receipt = ""};
    }
    return std::nullopt;
  };
  return {offer, TestPurse::Show};
}

}  // namespace app
