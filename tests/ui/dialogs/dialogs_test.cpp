#include "engine/canvas/input_field.h"
#include "engine/canvas/slider.h"
#include "tests/ui/dialogs/dialog_world.h"
#include "ui/dialogs/auto_close_message_box.h"
#include "ui/dialogs/ban_window.h"
#include "ui/dialogs/error_window.h"
#include "ui/dialogs/maintenance_window.h"
#include "ui/dialogs/message_box.h"
#include "ui/dialogs/message_text.h"
#include "ui/dialogs/network_error_window.h"
#include "ui/dialogs/speed_alert_window.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/hooks.h"

namespace ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Key;
using testing::SizeIs;

class DialogsTest : public DialogWorld {
 protected:
  void Press(const std::string& label) { Buttons().at(label)->Click(); }
};

TEST_F(DialogsTest, TellsTheDecisionFirstAndTheEndOnceTheWindowIsGone) {
  MessageBox::ShowYesNo("a", "b", Note("yes"), Note("no"), [this](MessageBox::FinishType type) {
    calls.push_back(type == MessageBox::FinishType::Yes ? "closed by yes" : "closed otherwise");
    EXPECT_FALSE(backKey.isLocked());
  });
  EXPECT_TRUE(backKey.isLocked()) << "opening";
  PressBack();
  Settle();
  Press("はい");
  EXPECT_TRUE(backKey.isLocked()) << "closing";
  EXPECT_THAT(calls, ElementsAre("yes"));
  Settle();
  EXPECT_THAT(calls, ElementsAre("yes", "closed by yes"));
}

TEST_F(DialogsTest, TheNewestOfSeveralAnswersTheBackKeyFirst) {
  MessageBox::Show("a", "first", Note("first"));
  MessageBox::Show("a", "second", Note("second"));
  EXPECT_THAT(Windows(), SizeIs(2));
  Settle();
  PressBack();
  Settle();
  PressBack();
  EXPECT_THAT(calls, ElementsAre("second", "first"));
}

struct Preset {
  const MessageBox::Parameter& parameter;
  bool yesNo;
  std::vector<std::string> buttons, sounds;
};

TEST_F(DialogsTest, TheReturnKeyAnswersWhereThereIsNoChoice) {
  const auto hit = [this] {
    for (int press = 0; press < 3; ++press) {  // the player is impatient
      Frames(8);
      PressReturn();
    }
  };
  MessageBox::Show("a", "", Note("read"));
  // The player is still typing something else, perhaps with an input method.
  for (const engine::InputEvent& typed :
       std::vector<engine::InputEvent>{engine::KeyEvent{engine::Key::A, true}, engine::ComposeEvent{"や"}}) {
    Settle();
    ui.events.Feed(typed);
    Frames();
    PressReturn();
    EXPECT_THAT(calls, IsEmpty());
  }
  hit();
  EXPECT_THAT(calls, ElementsAre("read"));
  Settle();
  MessageBox::ShowYesNo("a", "", Note("yes"), Note("no"));
  hit();
  EXPECT_THAT(calls, ElementsAre("read"));
}

// The message tells the outcome of a tap.
TEST_F(DialogsTest, WhoTapsAndSeesAMessageNeedNotWaitForTheReturnKey) {
  const auto after = [this](double seconds) {
    calls.clear();
    for (const bool pressed : {true, false}) ui.events.Feed({.position = {270, 50}, .pressed = pressed});
    Frames(2);
    MessageBox::Show("a", "", Note("read"));
    Frames(static_cast<int>(seconds / engine::kFrame));
    PressReturn();
    const auto answers = calls.size();
    Dialog::ClearAll();
    Frames(static_cast<int>(1 / engine::kFrame));
    return answers;
  };
  EXPECT_EQ(after(.3), 0u) << "nobody has read it yet";
  EXPECT_EQ(after(.6), 1u);
}

TEST_F(DialogsTest, AMessageOverATextTakesTheFirstReturnKey) {
  InputMessageBox::Show("a", "b", nullptr, nullptr);
  Settle();
  MessageBox::Show("a", "b", Note("read"));
  Settle();
  PressReturn();
  EXPECT_THAT(calls, ElementsAre("read"));
}

TEST_F(DialogsTest, PresetsChooseWordsAndSounds) {
  const Preset presets[] = {
      {MessageBox::kDefault, false, {"OK"}, {"SE_POPUP_MESSAGE"}},
      {MessageBox::kPermission, true, {"キャンセル", "設定を開く"}, {"SE_POPUP_MESSAGE"}},
      {MessageBox::kFanfare, false, {"OK"}, {"SE_POPUP_MESSAGE", "SE_SUB_FANFARE"}},
      {MessageBox::kNoteDeleteConfirm, true, {"キャンセル", "削除する"}, {"SE_POPUP_MESSAGE", "SE_INFO_LOG"}},
  };
  for (const Preset& preset : presets) {
    sounds.clear();
    if (preset.yesNo) {
      MessageBox::ShowYesNo("a", "b", nullptr, nullptr, preset.parameter);
    } else {
      MessageBox::Show("a", "b", preset.parameter);
    }
    EXPECT_THAT(sounds, ElementsAre("SE_POPUP_MESSAGE"));
    Settle();
    EXPECT_EQ(sounds, preset.sounds);
    std::vector<std::string> buttons;
    for (const auto& [label, button] : Buttons()) buttons.push_back(label);
    EXPECT_THAT(buttons, testing::UnorderedElementsAreArray(preset.buttons));
    PressBack();
    Settle();
  }
}

TEST_F(DialogsTest, NetworkErrorShowsACodeOnlyWhereThereIsOne) {
  using Type = NetworkErrorWindow::WindowType;
  const std::string usual = "問題が発生しました。\nしばらくしてから、もう一度\nお試しください。";
  NetworkErrorWindow::Show("だめでした", "10500", Type::Retry, nullptr);
  EXPECT_TRUE(Shows("だめでした") && Shows("エラーコード：10500") && !Shows(usual));
  NetworkErrorWindow::ClearAll();
  NetworkErrorWindow::ShowWithoutCode("", static_cast<Type>(9), nullptr);
  EXPECT_TRUE(Shows(usual) && !Shows("エラーコード："));
  Settle();
  EXPECT_THAT(Buttons(), ElementsAre(Key("OK")));
}

TEST_F(DialogsTest, ClearingTakesOnlyItsOwnKindAway) {
  MessageBox::Show("a", "b", Note("box"));
  NetworkErrorWindow::Show("1", NetworkErrorWindow::WindowType::OK, Note("network"));
  ErrorWindow::Show("a", "b", "c", Note("error"));
  InputMessageBox::Show("a", "b", nullptr, Note("input"));
  NetworkErrorWindow::ClearAll();
  EXPECT_THAT(Windows(), SizeIs(3));
  ErrorWindow::ClearAll();
  InputMessageBox::ClearAll();
  EXPECT_THAT(Windows(), SizeIs(1));
  Settle();
  PressBack();
  EXPECT_THAT(calls, ElementsAre("box"));
}

TEST_F(DialogsTest, InputHandsOverWhatHasBeenTyped) {
  InputMessageBox::Show("あるく", "b", [this](const std::string& text) { calls.push_back(text); }, nullptr);
  InputMessageBox& box = *Windows().back()->Get<InputMessageBox>();
  EXPECT_EQ(box.m_InputMessage->text(), "あるく");
  box.m_InputMessage->Set("はしる");
  Press("はい");
  EXPECT_THAT(calls, ElementsAre("はしる"));
}

TEST_F(DialogsTest, WhoWasWritingGoesOnOnceTheWindowInFrontHasGone) {
  InputMessageBox::Show("ある？く", "b", nullptr, nullptr);
  auto& field = *Windows().back()->Get<InputMessageBox>()->m_InputMessage;
  const auto type = [&] { ui.events.Feed(engine::TextEvent{"a"}); };
  Settle();
  field.SelectText(2, 3);
  for (const std::string typed : {"", "aaa"}) {
    const bool byButton = !typed.empty();
    const std::string before = field.text();
    if (byButton) Buttons().at("はい")->Select();  // a press also selects the button
    MessageBox::Show("a", "b");
    MessageBox::Show("a", "b");
    for (int window = 0; window < 2; ++window) {
      type();
      Settle();
      type();
      EXPECT_EQ(field.text(), before);
      PressBack();
    }
    for (int i = 0; i < 3; ++i) {  // first while the last window closes
      type();
      Settle();
    }
    EXPECT_EQ(field.text(), "ある" + typed + "aaaく");
  }
}

// The player types on while the message closes and still covers the field.
TEST_F(DialogsTest, AMessageInterruptsTheWritingOnAPage) {
  engine::InputField& field = theme::AddInputField(*UIRoot::FindRoot("Root Main"), "name");
  field.onEndEdit.Add([this](const std::string& text) { calls.push_back(text); });
  const auto type = [&](const char* text) { ui.events.Feed(engine::TextEvent{text}); };
  field.Focus();
  type("a");
  for (const bool focuses : {false, true}) {
    MessageBox::Show("a", "b", [&] {
      if (focuses) field.Focus();
    });
    type("x");
    Settle();
    Buttons().at("OK")->Select();  // as a press does
    Press("OK");
    ui.events.Feed(engine::KeyEvent{engine::Key::Return, false});  // released
    type("b");
    Settle();
    type("c");
  }
  InputMessageBox::Show("", "b", nullptr, nullptr);
  type("x");
  PressBack();
  type("d");
  EXPECT_EQ(field.text(), "abcbcd");
  EXPECT_THAT(calls, IsEmpty());
}

// The second click of a double click must affect neither the window nor the text in it.
TEST_F(DialogsTest, ADoubleClickLeavesAFieldItsKeys) {
  engine::Object& start = engine::Object::Create("start", &*UIRoot::FindRoot("Root Main"));
  engine::RectOf(start).Place({.5f, 0}, {0, 50}, {200, 80});
  start.Add<engine::Graphic>();
  start.Add<engine::Button>().onClick.AddFixed([] { InputMessageBox::Show("", "b", nullptr, nullptr); });
  Frames(1);
  const auto click = [this](glm::vec2 at) {
    for (const bool pressed : {true, false}) ui.events.Feed({.position = at, .pressed = pressed});
    Frames(2);
  };
  click({270, 50});
  click({270, 50});  // the window is already open
  ASSERT_THAT(Windows(), SizeIs(1));
  ui.events.Feed(engine::TextEvent{"a"});
  const auto& field = *Windows().back()->Get<InputMessageBox>()->m_InputMessage;
  EXPECT_EQ(field.text(), "a");

  MessageBox::Show("a", "b");
  Settle();
  const auto corners = engine::RectOf(Buttons().at("OK")->object()).corners();
  const glm::vec2 ok = (corners[0] + corners[2]) / 2.f;
  click(ok);
  while (Windows().size() > 1) Frames();
  click(ok);  // the window has gone
  ui.events.Feed(engine::TextEvent{"b"});
  EXPECT_EQ(field.text(), "ab");
}

// The first click of a slow double click has opened the window.
TEST_F(DialogsTest, ASecondClickReadsAMessageButAnswersNoQuestion) {
  engine::Object& start = engine::Object::Create("start", &*UIRoot::FindRoot("Root Main"));
  start.Add<engine::Graphic>().rect().Fill();
  std::function<void()> open;
  start.Add<engine::Button>().onClick.AddFixed([&open] { open(); });
  const auto click = [this](glm::vec2 at) {
    for (const bool pressed : {true, false}) ui.events.Feed({.position = at, .pressed = pressed});
    Frames(static_cast<int>(.6 / engine::kFrame));
  };
  const auto clickTwice = [&](const std::string& button) {
    open();
    Settle();
    const auto corners = engine::RectOf(Buttons().at(button)->object()).corners();
    Dialog::ClearAll();
    Frames(static_cast<int>(1 / engine::kFrame));
    for (int i = 0; i < 2; ++i) click((corners[0] + corners[2]) / 2.f);
  };
  open = [this] { MessageBox::Show("a", "b", Note("read")); };
  clickTwice("OK");
  EXPECT_THAT(calls, ElementsAre("read"));
  open = [this] { MessageBox::ShowYesNo("a", "b", Note("yes"), Note("no")); };
  clickTwice("はい");
  EXPECT_THAT(calls, ElementsAre("read"));
}

// The player goes back several times, and a question opens on the way.
TEST_F(DialogsTest, EscapeAnswersNoQuestionThatNobodyHasSeen) {
  const auto escape = [this] {
    for (const bool down : {true, false}) {
      input.Inject(engine::KeyEvent{engine::Key::Escape, down});
      ui.events.Feed(engine::KeyEvent{engine::Key::Escape, down});
      Frames(4);
    }
  };
  escape();
  MessageBox::ShowYesNo("a", "b", Note("yes"), Note("no"));
  for (int press = 0; press < 6; ++press) escape();
  EXPECT_THAT(calls, IsEmpty());
  Settle();
  Frames(1);
  escape();
  EXPECT_THAT(calls, ElementsAre("no"));
}

TEST_F(DialogsTest, EscapeLeavesAQuestionOpenWhereNoIsADecisionToo) {
  MessageBox::ShowYesNo("a", "b", Note("yes"), Note("no"), {.mayWait = true});
  Settle();
  PressBack();
  Settle();
  EXPECT_THAT(Windows(), IsEmpty());
  EXPECT_THAT(calls, IsEmpty());
}

TEST_F(DialogsTest, WindowsLetTouchesThroughOnlyWhenAskedTo) {
  const auto takesCorner = [&] {
    Frames(1);
    const bool takes = ui.events.IsOverUi({5, 5});
    for (auto* window : Windows()) Destroy(*window);
    return takes;
  };
  auto open = MessageBox::kDefault;
  open.block = false;
  MessageBox::Show("a", "b");
  EXPECT_TRUE(takesCorner());
  MessageBox::Show("a", "b", open);
  EXPECT_FALSE(takesCorner());
  ErrorWindow::Show("a", "b", "c", false);
  EXPECT_FALSE(takesCorner());
  AutoCloseMessageBox::Show("a", 1, nullptr, nullptr, false);
  EXPECT_FALSE(takesCorner());
}

TEST_F(DialogsTest, NewsAndQuestionsLeaveTheirWindowsOpen) {
  hooks.showInquiry = Note("inquiry");
  MaintenanceWindow::Show("a", nullptr, Note("news"));
  Settle();
  Press("お知らせ");
  Press("お知らせ");
  MaintenanceWindow::ClearAll();
  BanWindow::Show("a", BanWindow::WindowType::Ban, nullptr);
  Settle();
  Press("お問い合わせ");
  Press("タイトルへ戻る");
  hooks.showInquiry = nullptr;
  EXPECT_THAT(calls, ElementsAre("news", "news", "inquiry"));
}

TEST_F(DialogsTest, ThereIsOneSpeedAlertAtATime) {
  MessageBox::Show("a", "behind");
  EXPECT_TRUE(SpeedAlertWindow::Show(Note("first")));
  EXPECT_FALSE(SpeedAlertWindow::Show(Note("refused")));
  EXPECT_TRUE(backKey.isLocked());
  PressBack();  // while the windows are opening
  EXPECT_THAT(calls, ElementsAre("first"));
  EXPECT_TRUE(SpeedAlertWindow::Show(Note("second"))) << "the first one is on its way out";
  Settle();
  EXPECT_THAT(Windows(), SizeIs(2));
  EXPECT_FALSE(backKey.isLocked());

  for (auto* window : Windows()) Destroy(*window);  // as a reset of the game does
  Frames(1);
  EXPECT_TRUE(SpeedAlertWindow::Show(nullptr));
}

TEST_F(DialogsTest, NoticesShowTextsUntilThereAreNoMore) {
  std::vector<std::string> texts{"third", "second"};
  AutoCloseMessageBox::Show("first", 1, Note("closed"), [&]() -> std::string {
    if (texts.empty()) throw std::runtime_error("no more texts");
    const std::string next = texts.back();
    texts.pop_back();
    return next;
  });
  Frames(6 + 29);  // the window opens, and nearly a second passes
  EXPECT_TRUE(Shows("first"));
  Frames(2);
  EXPECT_TRUE(Shows("second"));
  const auto at = FindRect(Windows()[0]->Get<AutoCloseMessageBox>()->m_TextMessage->object())->corners()[0];
  ui.events.Feed({.id = 1, .position = at, .pressed = true});
  ui.events.Feed({.id = 1, .position = at, .pressed = false});
  Frames(1);
  EXPECT_TRUE(Shows("third")) << "a tap brings the next at once";
  ExpectError expected("no more texts");
  Frames(31);
  EXPECT_THAT(calls, IsEmpty());
  Settle();
  EXPECT_THAT(calls, ElementsAre("closed"));
  EXPECT_THAT(Windows(), IsEmpty());
}

TEST_F(DialogsTest, AShortNoticeAfterALongOneIsCentredAgain) {
  std::string text;
  for (int i = 0; i < 10; ++i) text += "ご利用の端末から、速すぎる移動が記録されました。";
  AutoCloseMessageBox::Show(text, 1, nullptr, [] { return "おわり"; });
  const engine::Text& words = *Windows()[0]->Get<AutoCloseMessageBox>()->m_TextMessage;
  EXPECT_EQ(words.anchor(), engine::TextAnchor::MiddleLeft);
  Frames(6 + 32);
  EXPECT_EQ(words.text(), "おわり");
  EXPECT_EQ(words.anchor(), engine::TextAnchor::MiddleCenter);
}

TEST_F(DialogsTest, ABarTellsWhereATextGoesOn) {
  std::string text = "ご利用の端末から、速すぎる移動が記録されました。";
  const auto bars = [&] {
    MessageBox::Show(text, "a");
    Settle();
    const auto all = Windows().back()->GetAllInChildren<engine::Scrollbar>();
    return std::ranges::count_if(all, [](const auto* bar) { return bar->isActiveAndEnabled(); });
  };
  EXPECT_EQ(bars(), 0);
  for (int i = 0; i < 5; ++i) text += text;
  EXPECT_EQ(bars(), 1);
}

// Even with long texts from the server, the buttons stay on the screen.
TEST_F(DialogsTest, LongTextsLeaveRoomForTheButtons) {
  std::string text;
  for (int i = 0; i < 100; ++i) text += "ご利用の端末から、速すぎる移動が記録されました。";
  MessageBox::ShowYesNo(text, "a", nullptr, nullptr, MessageBox::kGachaRetryConfirm);
  BanWindow::Show(text, BanWindow::WindowType::Ban, nullptr);
  ErrorWindow::Show("a", "b", text, nullptr);
  NetworkErrorWindow::Show(text, "1", NetworkErrorWindow::WindowType::Retry, nullptr);
  Settle();
  for (auto* window : Windows()) {
    for (auto* button : window->GetAllInChildren<engine::Button>()) {
      const auto corners = FindRect(button->object())->corners();
      EXPECT_GT(corners[0].y, 0);
      EXPECT_LT(corners[2].y, 960);
    }
  }
}

}  // namespace
}  // namespace ui
