#include "tests/ui/dialogs/every_window.h"

#include "engine/canvas/canvas_group.h"
#include "framework/clock/time_manager.h"
#include "masterdata/store/folder_source.h"
#include "network/services/game_hooks.h"
#include "state/game/items/item_work.h"
#include "state/game/session/bag.h"
#include "state/game/session/field_efficacies.h"
#include "tests/state/game/add_game.h"
#include "ui/items/item_count_change_window.h"
#include "ui/items/item_detail.h"
#include "ui/items/item_icon.h"
#include "ui/items/item_window.h"
#include "ui/theme/look.h"
#include "ui/widgets/hooks.h"

namespace ui {
namespace {

using state::QuestIconKind;
using state::RewardWork;

constexpr int kCandy = 500001000, kAcorn = 500004000;

state::Game* added = nullptr;
const bool kWorld = (
    addWorld =
        [] {
          static masterdata::FolderSource folder(MASTERDATA_FOLDER);
          state::Game& game = AddGame({folder, folder, [] { return 0; }});
          added = &game;
          game.work.bag().Fill({{kCandy, 3, false, {}}, {kAcorn, 12, false, {}}});
          LocalizeManager::instance()->m_Tables = game.tables;
          network::services::gameHooks.serverText = [](int id) {
            return LocalizeManager::instance()->GetServerText(id);
          };
          hooks.loadPicture = [](auto, const auto&, auto) {};
          AddItemTemplates(game);
        },
    true);

auto Reward(QuestIconKind kind, int id) {
  return kind == QuestIconKind::Item
             ? std::make_shared<RewardWork>(*LocalizeManager::instance()->m_Tables, id, 1)
             : std::make_shared<RewardWork>(kind, id, 1);
}

const Way kWays[] = {
    {"ItemDetail", [](auto a, auto) { ItemDetail::Show(Reward(QuestIconKind::Item, kAcorn), a); }, "OK"},
    {"ItemDetailByBack", [](auto a, auto) { ItemDetail::Show(Reward(QuestIconKind::WalkStone, 0), a); },
     kBack},
    {"ItemDetailOfSomethingNew",
     [](auto a, auto) { ItemDetail::ShowNew(Reward(QuestIconKind::Item, kCandy), a); }, "キャンセル"},
    {"ItemWindow",
     [](auto a, auto other) {
       ItemWindow::ShowUseItem(*Reward(QuestIconKind::Item, kCandy), kWords, a, other);
     },
     "使う"},
    {"ItemWindowToLimitByBack",
     [](auto a, auto other) {
       ItemWindow::ShowUseItemToLimit(*Reward(QuestIconKind::Item, kCandy), kWords, other, a);
     },
     kBack},
    {"ItemCountChangeWindow",
     [](auto a, auto other) { ItemCountChangeWindow::Show(kCandy, [a](int) { a(); }, other); }, "使う"},
    {"ItemCountChangeWindowByBack",
     [](auto a, auto other) { ItemCountChangeWindow::Show(kCandy, [other](int) { other(); }, a); }, kBack},
    {"ItemCountChangeWindowWarning", [](auto a, auto) { ItemCountChangeWindow::ShowWarning(kCandy, a); },
     "OK"},
};
INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWays));

class ItemDetailTest : public DialogWorld {
 protected:
  ItemDetailTest() { addWorld(); }
};

TEST_F(ItemDetailTest, SaysHowManyThereAreAndWhatUsingOneLeaves) {
  ItemDetail::Show(Reward(QuestIconKind::Item, kCandy));
  Settle();
  EXPECT_TRUE(Shows("持っている数：3（使うと残り2）"));
  EXPECT_TRUE(Shows("サークル ＋10m")) << "what it does";
  EXPECT_TRUE(Buttons().contains("使う"));
  PressBack();
  Settle();
  ItemDetail::Show(Reward(QuestIconKind::Item, kAcorn));
  Settle();
  EXPECT_TRUE(Shows("持っている数：12"));
  EXPECT_FALSE(Buttons().contains("使う")) << "a souvenir";
}

TEST_F(ItemDetailTest, OfANewThingStandsInTheMiddleOrBesideTheList) {
  for (const glm::ivec2 screen : {glm::ivec2(540, 960), {720, 960}, {900, 900}, {1280, 720}}) {
    SCOPED_TRACE(screen.x);
    engine::Screen::SetSize(screen);
    Frames(2);
    ItemDetail::ShowNew(Reward(QuestIconKind::Item, kCandy), nullptr);
    Settle();
    const auto& window = *Windows().back()->Get<ItemDetail>();
    const auto corners = engine::RectOf(window.m_Panel->object()).corners();
    const float middle = screen.x / 2.f, left = corners[0].x - middle, right = corners[2].x - middle;
    const float list = theme::kColumnWidth / 2 * screen.y / 960;
    const bool isBeside = left > list && right < middle;
    EXPECT_TRUE(isBeside || std::abs(left + right) < 1) << left << " to " << right;
    EXPECT_EQ(isBeside, screen.x == 1280);
    PressBack();
    Settle();
  }
}

TEST_F(ItemDetailTest, OfTheBagFollowsALateAnswer) {
  ItemDetail::ShowOwn(Reward(QuestIconKind::Item, kCandy));
  Settle();
  added->work.bag().SetCount(kCandy, 2);
  Frames(1);
  EXPECT_TRUE(Shows("×2"));
  EXPECT_TRUE(Shows("持っている数：2（使うと残り1）"));
}

TEST_F(ItemDetailTest, OneToAllOfThemCanBeChosen) {
  std::int32_t chosen = 0;
  ItemCountChangeWindow::Show(kCandy, [&](std::int32_t count) { chosen = count; });
  Settle();
  ItemCountChangeWindow& window = *Windows().back()->Get<ItemCountChangeWindow>();
  const auto press = [&](engine::Button& button) { return button.Click(), window.m_TextValue->text(); };
  EXPECT_THAT(window.m_SeveralText->text(), testing::EndsWith("あめ玉パワー：30分"));
  sounds.clear();
  EXPECT_EQ(press(*window.m_ButtonMinus), "1");
  EXPECT_THAT(sounds, testing::IsEmpty()) << "nothing has changed";
  EXPECT_EQ(press(*window.m_ButtonPlus), "2");
  EXPECT_EQ(press(*window.m_ButtonMax), "3");
  EXPECT_THAT(window.m_SeveralText->text(), testing::EndsWith("あめ玉パワー：1時間30分"));
  EXPECT_FALSE(window.m_ButtonPlus->isUsable());
  EXPECT_EQ(press(*window.m_ButtonMin), "1");
  press(*window.m_ButtonMax);
  added->work.bag().SetCount(kCandy, 2);  // a late reply changes the number
  Frames(1);
  Buttons()["使う"]->Click();
  EXPECT_EQ(chosen, 2);
}

TEST_F(ItemDetailTest, OnlyEffectsThatWillBeginTellHowLongTheyLast) {
  constexpr int kCandyPower = 1, kCandyWithPaint = 500001003;
  const int now = engine::Object::Create("clock").Add<framework::TimeManager>().GetUnixTime();
  state::FieldEfficacies& running = added->work.efficacies();
  running.Reflect({{network::records::FieldEfficacy{
      .fieldEfficacyDataId = kCandyPower, .applied = now, .expire = 1800}}});
  ItemCountChangeWindow::Show(kCandyWithPaint, [](int) {});
  Settle();
  EXPECT_TRUE(Shows("何個使っても強さは同じで、長く続きます。おでかけペンキ：30分")) << "no candy";
  running.Reflect(state::FieldEfficacies::Efficacies());
}

TEST_F(ItemDetailTest, ACellTellsWhenNoMoreFitAndPalesWhileItsCopyIsCarried) {
  engine::Object& layer = *UIRoot::FindRoot("Root Main");
  engine::Object& cell = engine::Instantiate("cell", &layer, [](engine::Object& o) {
    engine::RectOf(o).SetSizeDelta({156, 195});
    BuildItemIcon(o);
  });
  const ItemIcon& icon = *cell.Get<ItemIcon>();
  const auto colourAt = [&](int count) {
    cell.Get<ItemIcon>()->Setup(
        std::make_shared<RewardWork>(*LocalizeManager::instance()->m_Tables, kCandy, count),
        ItemIcon::DisplayType::LimitCount);
    return icon.m_TextDescription->colour();
  };
  const int most = Reward(QuestIconKind::Item, kCandy)->itemWork()->limitCount;
  EXPECT_NE(colourAt(most), colourAt(most - 1));

  auto& copy = *engine::Instantiate("copy", &layer, BuildDraggableItemIcon).Get<DraggableItemIcon>();
  copy.InitializeObject(cell);
  EXPECT_EQ(copy.m_TextName->text(), icon.m_TextName->text());
  EXPECT_LT(icon.m_CanvasGroup->alpha(), 1);
  copy.FinalizeObject();
  EXPECT_EQ(icon.m_CanvasGroup->alpha(), 1);
}

TEST_F(ItemDetailTest, SaysWhatDidNotFit) {
  const auto show = [this](int destroyed) {
    ItemDetail::Show(
        std::make_shared<RewardWork>(*LocalizeManager::instance()->m_Tables, kAcorn, 3, false, destroyed));
    Settle();
    const std::string error = Windows().back()->Get<ItemDetail>()->m_TextError->text();
    PressBack();
    Settle();
    return error;
  };
  EXPECT_NE(show(2), "");
  EXPECT_EQ(show(0), "");
}

TEST_F(ItemDetailTest, ATapBesideTheWindowClosesIt) {
  ItemDetail::Show(Reward(QuestIconKind::WalkStone, 0), Note("closed"));
  const auto tap = [this] {
    ui.events.Feed({.id = 1, .position = {270, 20}, .pressed = true});
    ui.events.Feed({.id = 1, .position = {270, 20}, .pressed = false});
  };
  Frames(2);
  tap();
  EXPECT_THAT(calls, testing::IsEmpty()) << "it was meant for what was there before";
  Settle();
  tap();
  tap();
  EXPECT_THAT(calls, testing::ElementsAre("closed"));
  Settle();
  EXPECT_THAT(Windows(), testing::IsEmpty());
}

}  // namespace
}  // namespace ui
