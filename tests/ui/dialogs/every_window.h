#pragma once

#include "engine/canvas/input_field.h"
#include "tests/ui/dialogs/dialog_world.h"

// Tests that apply to every window. Each folder lists the ways to end its own windows:
//   const Way kWays[] = {{"NiceWindow", [](auto answer, auto) { NiceWindow::Show(answer); }, "OK"}};
//   INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWays));
namespace ui {

// A way to end a window: by one of its buttons, or by the back key.
struct Way {
  const char* name;
  std::function<void(std::function<void()> answer, std::function<void()> other)> show;
  const char* button;
  bool readyAtOnce = false;       // the buttons can be pressed while the window opens
  const char* confirm = nullptr;  // button of a second window, which asks for confirmation
  bool isSilent = false;          // the window ends without a callback
  int framesToSettle = 25;        // frames in which the window opens, and in which it closes
};
inline void PrintTo(const Way& w, std::ostream* out) { *out << w.name; }
inline constexpr const char* kBack = "";
inline const std::string kWords = "きょうは、となりの町まで歩きました。";

// Adds what the windows of a folder need besides the layers, such as templates and the state of the game.
inline std::function<void()> addWorld = [] {};

class EveryWindow : public DialogWorld, public testing::WithParamInterface<Way> {
 protected:
  EveryWindow() { addWorld(); }
  void Settle() { Frames(GetParam().framesToSettle); }
  void Show() { GetParam().show(Note("answer"), Note("other")); }
  void Press() {
    if (GetParam().button == kBack) {
      PressBack();
    } else {
      Click(GetParam().button);
    }
    if (GetParam().confirm == nullptr) return;
    Settle();
    Click(GetParam().confirm);
  }
  void Click(const char* label) {
    const auto buttons = Buttons();
    const auto button = buttons.find(label);
    ASSERT_NE(button, buttons.end()) << label;
    button->second->Click();
  }
  void ExpectAnswers(std::size_t count) {
    EXPECT_EQ(calls, std::vector<std::string>(GetParam().isSilent ? 0 : count, "answer"));
  }
  void ExpectNothingLeft() {
    EXPECT_THAT(Windows(), testing::IsEmpty());
    EXPECT_FALSE(PressBack());
    EXPECT_FALSE(backKey.isLocked());
  }
};

TEST_P(EveryWindow, EndsWithOneAnswer) {
  for (int round = 0; round < 2; ++round) {
    calls.clear();
    Show();
    ASSERT_THAT(Windows(), testing::SizeIs(1));
    Frames(1);
    EXPECT_EQ(Buttons().empty(), !GetParam().readyAtOnce);
    const bool hasButtons = !Windows().back()->GetAllInChildren<engine::Button>().empty();
    EXPECT_TRUE(hasButtons || GetParam().button == kBack) << "they come with the window";
    Settle();
    EXPECT_FALSE(backKey.isLocked());
    Press();
    ExpectAnswers(1);
    for (const auto& [label, button] : Buttons()) button->Click();
    PressBack();
    Settle();
    ExpectAnswers(1);
    ExpectNothingLeft();
  }
}

TEST_P(EveryWindow, KeepsTheBackKeyFromWhatLiesBelow) {
  engine::Object& below = engine::Object::Create("below");
  backKey.Push(&below, Note("below"));
  Show();
  Settle();
  PressBack();
  EXPECT_THAT(calls, testing::Not(testing::Contains("below")));
  backKey.Clear();
}

TEST_P(EveryWindow, MakesEachSoundOnce) {
  Show();
  Settle();
  std::ranges::sort(sounds);
  EXPECT_EQ(std::ranges::adjacent_find(sounds), sounds.end());
}

TEST_P(EveryWindow, ClosesThoughItsAnswerFails) {
  if (GetParam().isSilent) return;
  GetParam().show([] { throw std::runtime_error("answer fails"); }, nullptr);
  Settle();
  ExpectError expected("answer fails");
  Press();
  Settle();
  ExpectNothingLeft();
}

// A window accepts text from its first frame on, also from an input method. Once it closes, it ignores
// further text.
TEST_P(EveryWindow, TakesWhatIsTypedWhileItOpens) {
  Show();
  const engine::Ref<engine::InputField> field(Windows().back()->GetInChildren<engine::InputField>());
  if (!field) return;
  const std::string before = field->text();
  std::string typed;
  for (int frame = 0; frame < GetParam().framesToSettle; ++frame) {
    Frames();
    const char* letter = frame % 2 == 0 ? "a" : "山";
    if (frame % 2 != 0) ui.events.Feed(engine::ComposeEvent{"やま", 2});
    ui.events.Feed(engine::TextEvent{letter});
    typed += letter;
  }
  EXPECT_THAT(field->text(), testing::HasSubstr(typed));
  field->Set(before);  // the window may need its own text to end
  Press();
  for (int frame = 0; frame < GetParam().framesToSettle && field; ++frame) {
    ui.events.Feed(engine::TextEvent{"b"});
    EXPECT_EQ(field->text(), before);
    Frames();
  }
}

// The Return key presses what most players want, unless the window asks something: then it chooses nothing,
// spends nothing and deletes nothing.
TEST_P(EveryWindow, IsAnsweredByTheReturnKeyUnlessItAsksSomething) {
  const std::set<std::string> alternatives = {"いいえ",   "キャンセル", "あとで",      "続ける",
                                              "保存する", "コピーする", "お問い合わせ"};
  Show();
  Settle();
  const auto buttons = Buttons();
  if (buttons.empty()) return;  // ends by itself
  const bool asks =
      (buttons.contains("戻る") && buttons.contains("OK")) ||
      std::ranges::any_of(buttons, [&](const auto& b) { return alternatives.contains(b.first); });
  for (int press = 0; press < 3; ++press) {
    PressReturn();
    Settle();
  }
  EXPECT_EQ(Windows().empty(), !asks);
}

// A reset of the game deletes windows even while they move.
TEST_P(EveryWindow, LeavesNothingWhenTakenAwayWhileItMoves) {
  for (const int frames : {0, 2, GetParam().framesToSettle}) {
    Show();
    Frames(frames);
    if (frames == GetParam().framesToSettle) Press();
    for (auto* window : Windows()) Destroy(*window);
    Settle();
    ExpectNothingLeft();
  }
  ExpectAnswers(1);
}

TEST_P(EveryWindow, HoldsNothingWhereItsTemplateIsMissing) {
  auto& catalogue = engine::Catalogue::Current();
  const engine::Catalogue complete = catalogue;
  catalogue = {};
  EXPECT_THROW(Show(), std::logic_error);
  ExpectNothingLeft();
  catalogue = complete;
  Show();
  Settle();
  Press();
  ExpectAnswers(1);
}

// A window may be requested twice in one frame. If only one of its kind can be open, it answers both calls.
TEST_P(EveryWindow, EndsForEachOfTwoThatAreShownInOneFrame) {
  Show();
  Show();
  const std::size_t count = Windows().size();
  Settle();
  for (std::size_t i = 0; i < count; ++i) {
    Press();
    Settle();
  }
  ExpectAnswers(count);
  ExpectNothingLeft();
}

}  // namespace ui
