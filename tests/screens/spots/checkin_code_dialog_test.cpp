#include "screens/spots/checkin_code_dialog.h"

#include "tests/ui/dialogs/dialog_world.h"
#include "ui/dialogs/client_text.h"

namespace screens {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

struct CheckinCode : ui::DialogWorld {
  CheckinCode() {
    AddCheckinCodeDialog();
    CheckinCodeDialog::Show("Abc123", Note("check in"));
    Settle();
  }
  static CheckinCodeDialog& Window() { return *Windows().front()->Get<CheckinCodeDialog>(); }
};

TEST_F(CheckinCode, CanBeSentOnceItHasSixCharacters) {
  for (const auto& [code, complete] :
       {std::pair("", false), {"Abc12", false}, {"Abc1234", false}, {"合言葉六文字", true}}) {
    Window().m_InputFieldCheckinCode->Set(code);
    EXPECT_EQ(Window().m_CheckinCodeButton->isUsable(), complete) << code;
  }
}

TEST_F(CheckinCode, OnlyTheRightOneChecksIn) {
  for (const char* wrong : {"ABC123", "abc123", "123Abc"}) {
    Window().m_InputFieldCheckinCode->Set(wrong);
    Window().m_CheckinCodeButton->Click();
    Settle();
    EXPECT_TRUE(Shows(ui::ClientText("SPOT_CHECKIN_CODE_ERROR_TITLE"))) << wrong;
    Buttons().at("OK")->Click();
    Settle();
    ASSERT_THAT(Windows(), SizeIs(1));
    EXPECT_EQ(Window().m_InputFieldCheckinCode->text(), wrong);
  }
  EXPECT_THAT(calls, IsEmpty());
  Window().m_InputFieldCheckinCode->Set("Abc123");
  for (int click = 0; click < 2; ++click) Window().m_CheckinCodeButton->Click();
  Settle();
  EXPECT_THAT(calls, ElementsAre("check in"));
  EXPECT_THAT(Windows(), IsEmpty());
}

TEST_F(CheckinCode, MayBeTypedInWideLetters) {
  Window().m_InputFieldCheckinCode->Focus();
  ui.events.Feed(engine::TextEvent{"Ａｂｃ　１２３"});
  Settle();
  EXPECT_EQ(Window().m_InputFieldCheckinCode->text(), "Abc123");
}

TEST_F(CheckinCode, TheBackKeyTakesItAway) {
  Window().m_InputFieldCheckinCode->Set("Abc123");
  EXPECT_TRUE(PressBack());
  Settle();
  EXPECT_THAT(Windows(), IsEmpty());
  EXPECT_THAT(calls, IsEmpty());
}

}  // namespace
}  // namespace screens
