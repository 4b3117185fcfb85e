#include "ui/field_dialogs/reward_receive_dialog.h"

#include "tests/ui/field_dialogs/field_world.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/items/item_detail.h"

namespace ui {
namespace {

using state::QuestIconKind;
using state::RewardWork;

class RewardReceiveTest : public DialogWorld {
 protected:
  RewardReceiveTest() { AddItemTemplates(AddFieldWorld(250)); }
  static std::vector<TouchReceiver*> Lines() { return Windows().front()->GetAllInChildren<TouchReceiver>(); }
};

TEST_F(RewardReceiveTest, ATapOnALineTellsMore) {
  RewardReceiveDialog::Show({std::make_shared<RewardWork>(QuestIconKind::Gold, 0, 5),
                             std::make_shared<RewardWork>(QuestIconKind::WalkStone, 0, 3)},
                            "", "", Note("closed"));
  Settle();
  ASSERT_EQ(Lines().size(), 2u);
  Lines()[1]->onClick.Raise(Lines()[1]->object());
  Settle();
  EXPECT_TRUE(Shows("持っている数：250"));
  EXPECT_NE(Windows().back()->Get<ItemDetail>(), nullptr) << "in front of the list";
  PressBack();
  Settle();
  EXPECT_THAT(calls, testing::IsEmpty()) << "the list is still there";
  PressBack();
  Settle();
  EXPECT_THAT(calls, testing::ElementsAre("closed"));
}

TEST_F(RewardReceiveTest, AFanfareUnlessSomethingFailed) {
  const auto line = [](bool wentToInbox, std::optional<RewardWork::FailureReason> failure = {}) {
    return std::make_shared<RewardWork>(QuestIconKind::WalkStone, 0, 3, false, 0, wentToInbox, failure);
  };
  const auto arrived = line(false), sent = line(true);
  const auto refused = line(false, RewardWork::FailureReason::FreeWalkStoneFailure);
  const std::pair<RewardWork::List, const char*> cases[] = {{{arrived}, "SE_SUB_FANFARE"},
                                                            {{arrived, sent}, "SE_SUB_FANFARE"},
                                                            {{arrived, refused}, "SE_INFO_LOG"},
                                                            {{sent}, "SE_INFO_LOG"}};
  for (const auto& [lines, sound] : cases) {
    sounds.clear();
    RewardReceiveDialog::Show(lines, "", "received", nullptr);
    Settle();
    EXPECT_EQ(sounds.back(), sound) << lines.size();
    PressBack();
    Settle();
  }
}

}  // namespace
}  // namespace ui
