#include "state/game/session/game_constants.h"
#include "tests/ui/field_dialogs/field_world.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"
#include "ui/field_dialogs/walking_point_window.h"

namespace ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Key;
using testing::UnorderedElementsAre;
using Mode = UseWalkStoneDialog::Mode;

class PricesTest : public DialogWorld {
 protected:
  std::int64_t PriceOfACharge() const { return game.work.constants().walkingPointsChargeWalkStone; }

  void Show(Mode mode, std::int64_t price) {
    UseWalkStoneDialog::Show({.mode = mode,
                              .requiredWalkStone = price,
                              .onClickUse = Note("use"),
                              .onClickBuy = Note("buy"),
                              .onClickCancel = Note("cancel"),
                              .chargePoints = 900,
                              .requiredPoints = 720,
                              .requiredChargeCount = 3,
                              .onClickUseAll = Note("use all")});
    Frames(30);
  }

  state::Game& game = AddFieldWorld();
};

TEST_F(PricesTest, TellWhatIsLeftAfterwards) {
  Show(Mode::RangePaint, 100);
  EXPECT_TRUE(Shows("250") && Shows("100") && Shows("150")) << "held, taken, left";
}

TEST_F(PricesTest, WhoHasTooFewIsLedToTheShopAndBack) {
  Show(Mode::RangePaint, 251);
  EXPECT_TRUE(Shows("足りないあゆみ石"));
  Buttons().at("使う")->Click();
  EXPECT_THAT(Buttons(), UnorderedElementsAre(Key("キャンセル"), Key("ショップへ")));
  PressBack();
  EXPECT_THAT(Buttons(), UnorderedElementsAre(Key("キャンセル"), Key("使う")));
  EXPECT_THAT(calls, IsEmpty());
  Buttons().at("使う")->Click();
  Buttons().at("ショップへ")->Click();
  EXPECT_THAT(calls, ElementsAre("buy"));
}

TEST_F(PricesTest, SeveralChargesCanBeHadOneByOneOrAllAtOnce) {
  const std::int64_t one = PriceOfACharge();
  const std::string all = "3回分まとめて回復";
  Show(Mode::RemoteWalkingPoints, 3 * one);
  ASSERT_TRUE(Buttons().contains(all));
  EXPECT_TRUE(Shows(std::to_string(one)));
  Buttons().at(all)->Click();
  Frames(20);
  EXPECT_TRUE(Shows(std::to_string(3 * one)));
  EXPECT_FALSE(Buttons().contains(all));
  PressBack();
  EXPECT_TRUE(Buttons().contains(all));
  Buttons().at(all)->Click();
  Buttons().at("使う")->Click();
  EXPECT_THAT(calls, ElementsAre("use all"));
}

TEST_F(PricesTest, OneChargeIsNotOfferedTwice) {
  Show(Mode::RemoteWalkingPoints, PriceOfACharge());
  EXPECT_THAT(Buttons(), UnorderedElementsAre(Key("キャンセル"), Key("使う")));
}

TEST_F(PricesTest, WalkingPointsRunToTheirNewNumber) {
  WalkingPointWindow& window = AddWalkingPointWindow(*UIRoot::FindRoot("Root Main"));
  const auto points = [&] { return window.m_TextWalkingPoints->text(); };
  window.Setup(20, 100, 0, false);
  EXPECT_EQ(points(), "20/100");
  window.Setup(80, 100, 3599, true);
  std::vector<std::string> seen;
  for (int frame = 0; frame < 20; ++frame) {
    Frames(1);
    if (seen.empty() || seen.back() != points()) seen.push_back(points());
  }
  EXPECT_GT(seen.size(), 5u);
  EXPECT_EQ(seen.back(), "80/100");
  EXPECT_EQ(window.m_TextRemainTime->text(), "あと1時間");
  window.Setup(120, 100, 0, false);
  EXPECT_EQ(points(), "<color=#1F7651>120</color>/100");
  EXPECT_EQ(window.m_TextRemainTime->text(), "");
}

// A charge adds its points to those that the player has, also above the maximum.
TEST_F(PricesTest, WalkingPointsAreAlwaysOnOffer) {
  WalkingPointWindow& window = AddWalkingPointWindow(*UIRoot::FindRoot("Root Main"));
  int charges = 0;
  window.onClickWalkingPointCharge = [&] { ++charges; };
  const auto press = [&](int points, int remainTime) {
    window.Setup(points, 600, remainTime, false);
    for (auto* button : window.object().GetAllInChildren<engine::Button>()) button->Click();
    return std::exchange(charges, 0);
  };
  EXPECT_EQ(press(868, 0), 1);
  EXPECT_EQ(press(599, 1), 1);
  EXPECT_EQ(press(600, 0), 1);
}

}  // namespace
}  // namespace ui
