#include "framework/clock/time_manager.h"
#include "tests/ui/dialogs/dialog_world.h"
#include "ui/efficacies/efficacy_detail.h"
#include "ui/efficacies/efficacy_status_window.h"

namespace ui {
namespace {

using masterdata::EfficacyIconType;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class EfficaciesTest : public DialogWorld {
 protected:
  EfficaciesTest() {
    AddEfficacyTemplates();
    engine::Object::Create("clock").Add<framework::TimeManager>();
  }
  void Show(const char* name, const char* closed) {
    const std::int64_t now = framework::TimeManager::instance()->GetUnixTime();
    EfficacyDetail::Show({.name = name,
                          .iconType = EfficacyIconType::UpCircle,
                          .appliedTime = now - 3600,
                          .expireTime = 3 * 3600 + 60,
                          .onClosed = Note(closed)});
  }
};

TEST_F(EfficaciesTest, ThereIsOneDetailAtATimeAndATapOrTheReturnKeyClosesIt) {
  Show("サークル", "first");
  Show("自動", "second");
  Settle();
  EXPECT_THAT(Windows(), SizeIs(1));
  EXPECT_TRUE(Shows("自動") && Shows("2時間"));
  EXPECT_NEAR(Windows()[0]->Get<EfficacyDetail>()->m_EfficacyIcon->m_ImageForward->fillAmount(), 1 / 3.f,
              .01f);
  ui.events.Feed({.id = 1, .position = {270, 480}, .pressed = true});
  ui.events.Feed({.id = 1, .position = {270, 480}, .pressed = false});
  Settle();
  EXPECT_THAT(calls, ElementsAre("second"));
  EXPECT_THAT(Windows(), IsEmpty());
  Show("自動", "third");
  Settle();
  PressReturn();
  Settle();
  EXPECT_THAT(calls, ElementsAre("second", "third"));
}

TEST_F(EfficaciesTest, SignsStandInRowsAndAreUsedAgain) {
  EfficacyStatusWindow& window = AddEfficacyStatusWindow(*UIRoot::FindRoot("Root Main"));
  window.m_EfficacyIconSetting = {.distance = {10, -10}, .columns = 3, .margin = 4};
  std::vector<int> clicked;
  for (int i = 0; i < 5; ++i) {
    window.SetEfficacyIcon(i, EfficacyIconType::AutoPaint, 0, 60,
                           [&](int index) { clicked.push_back(index); });
  }
  const auto icons = window.object().GetAllInChildren<EfficacyIcon>();
  ASSERT_THAT(icons, SizeIs(5));
  EXPECT_EQ(icons[4]->object().localPosition(), glm::vec3(10, -10, 0));
  window.SetEfficacyIconCount(4);
  EXPECT_EQ(window.m_Image->rect().size(), glm::vec2(4 + 30, 4 + 20));
  EXPECT_THAT(window.object().GetAllInChildren<EfficacyIcon>(), SizeIs(4));
  icons[3]->m_Button->Click();
  EXPECT_THAT(clicked, ElementsAre(3));
}

}  // namespace
}  // namespace ui
