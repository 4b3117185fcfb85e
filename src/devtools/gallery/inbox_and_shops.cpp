#include "devtools/gallery/exhibits.h"
#include "devtools/gallery/stage.h"
#include "masterdata/tables/shops.h"
#include "screens/destinations/inbox.h"
#include "screens/destinations/shops.h"
#include "screens/inbox/letter_row.h"
#include "screens/inbox/outcome.h"
#include "screens/shops/shop_page.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/shop_offers.h"
#include "ui/dialogs/client_text.h"
#include "ui/field_dialogs/direct_purchase_dialog.h"
#include "ui/lists/list_view.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"

namespace devtools {

using namespace engine;
using namespace screens;
using namespace ui;

namespace {

constexpr int kCandy = 500001000;

Letters SampleMessages() {
  network::records::MyMessageBox welcome;
  welcome.title = Say("ようこそ！", "Welcome!");
  welcome.description =
      Say("町を歩いて、ブロックを塗ってみましょう。", "Walk through the town and paint its blocks.");
  welcome.created = kSampleTime;
  welcome.freeWalkStoneCount = 100;
  network::records::MyMessageBox rank = welcome;
  rank.title = Say("ランク8になりました", "You have reached rank 8");
  rank.freeWalkStoneCount = std::nullopt;
  rank.noteCount = 1;
  rank.readAt = rank.receiveAt = kSampleTime;
  network::records::MyMessageBox news = welcome;
  news.title = Say("川ぞいの道に、新しいスポットが加わりました。見に行ってみませんか？",
                   "There are new spots along the river. Why not have a look at them on your next walk?");
  news.freeWalkStoneCount = std::nullopt;
  return {LetterOf(welcome), LetterOf(rank), LetterOf(news)};
}

Letters SamplePresents() {
  const masterdata::Database& tables = *LocalizeManager::instance()->m_Tables;
  network::records::PresentBoxes::PresentBox stones;
  stones.reasonFreeMsg = Say("はじめての散歩に", "For your first walk");
  stones.expire = kSampleTime;
  stones.freeWalkStoneCount = 1250;
  network::records::PresentBoxes::PresentBox item = stones;
  item.reasonFreeMsg =
      Say("見晴らし五選をすべて回ったお祝いに。次の散歩のおともにどうぞ。",
          "Because you have seen all five of the fine views. Take it along on your next walk.");
  item.freeWalkStoneCount = std::nullopt;
  item.item = {kCandy, 3};
  network::records::PresentBoxes::PresentBox paint = stones;
  paint.reasonType = Letter::Reason::SystemReason_BatchFinish;
  paint.reasonFreeMsg = R"({"paintCount": 48})";
  return {LetterOf(tables, stones), LetterOf(tables, item), LetterOf(tables, paint)};
}

auto Fill(Letters (*letters)()) {
  return [letters](Object& view) {
    const Letters shown = letters();
    view.Find("SafeArea/Room/Line/TextCount")->Get<Text>()->SetText(Say("全3件", "3 in all"));
    view.Find("SafeArea/Room/Line/ButtonSort")->GetInChildren<Text>()->SetText(Say("新着順", "Latest first"));
    view.GetInChildren<ui::ListView>()->Show<LetterRow>(
        static_cast<int>(shown.size()), [shown](LetterRow& row, int index) { row.Setup(shown[index]); });
  };
}

auto FillShop(const state::Game& game, screens::Room room) {
  return [&game, room](Object& view) {
    using namespace screens;
    auto& page = *view.GetInChildren<ShopPage>();
    page.m_TextWalkStone->Set(250);
    if (!page.m_Tabs.empty())
      page.m_Tabs[static_cast<int>(room) - static_cast<int>(Room::Functions)]->Set(true);
    page.Show(
        FillShelves(game, room, game.work.shopOffers().Reflect(state::ShopOffers::ReflectType::Home, {})),
        false);
  };
}

void AskForBatchPaint() {
  const std::string price = "￥480", count = "128", most = "200";
  DirectPurchaseDialog::Show(
      ClientText("SYSTEM_PAINT_RESERVED_TITLE"),
      ui::TextTag::ReplaceValue(ClientText("SYSTEM_PAINT_RESERVED_CONFIRM"), count, price, most), price,
      nullptr, nullptr);
}

}  // namespace

std::vector<Exhibit> InboxAndShops(state::Game& game) {
  using screens::Room;
  return {ViewOf(MyMessageBox::kName, "MyMessageBox in use", Fill(SampleMessages)),
          ViewOf(PresentBox::kName, "PresentBox in use", Fill(SamplePresents)),
          ViewOf(WalkStoneShop::kName, "WalkStoneShop in use", FillShop(game, Room::WalkStones)),
          ViewOf(ConvenientFunction::kName, "ConvenientFunction in use", FillShop(game, Room::Functions)),
          ViewOf(ConvenientFunction::kName, "ConvenientFunction items", FillShop(game, Room::Items)),
          ViewOf(ConvenientFunction::kName, "ConvenientFunction notes", FillShop(game, Room::Notes)),
          {"DirectPurchaseDialog", AskForBatchPaint},
          {"PresentBox taken", [] {
             Letters taken = SamplePresents();
             taken[1] = Refused(taken[1], Letter::Refusal::OverPossession);
             taken.push_back(Refused(taken[1], Letter::Refusal::Inventory));
             ShowOutcome(taken, nullptr);
           }}};
}

}  // namespace devtools
