#include "engine/canvas/input_field.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/toggle.h"
#include "tests/engine/canvas/canvas_test.h"

using namespace engine;
using testing::ElementsAre;
using testing::FloatEq;
using testing::IsEmpty;

namespace {

class ControlsTest : public CanvasTest {};

TEST_F(ControlsTest, AButtonShowsItsStateAndClicksWhenUsable) {
  auto& picture = Make<Image>("button", {{0, 0}, {100, 100}});
  auto& button = picture.object().Add<Button>();
  button.SetColours({.pressed = {.5f, .5f, .5f, 1}, .fadeSeconds = 0});
  int clicks = 0;
  button.onClick.Add([&] { ++clicks; });
  Press({50, 50});
  EXPECT_EQ(button.state(), Selectable::State::Pressed);
  EXPECT_EQ(picture.tint(), Colour(.5f, .5f, .5f, 1));
  Release({50, 50});
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(button.state(), Selectable::State::Selected);

  button.SetInteractable(false);
  Tap({50, 50});
  EXPECT_EQ(button.state(), Selectable::State::Disabled);
  button.SetInteractable(true);
  auto& group = root->Add<CanvasGroup>();
  group.SetInteractable(false);
  EXPECT_EQ(picture.tint(), button.colours().disabled) << "a group above counts too, at once";
  Tap({50, 50});
  button.Click();
  EXPECT_EQ(clicks, 1);
  group.SetInteractable(true);
  button.Click();
  EXPECT_EQ(clicks, 2);
}

TEST_F(ControlsTest, KeysReachWhatATapReaches) {
  auto& button = Make("button", {{0, 0}, {100, 100}}).object().Add<Button>();
  int clicks = 0;
  button.onClick.Add([&] { ++clicks; });
  const auto answers = [&] {
    button.Select();
    const int before = clicks;
    ui.events.Feed(KeyEvent{Key::Return, true});
    return clicks > before;
  };
  EXPECT_TRUE(answers());
  Graphic& window = Make("window", {{0, 0}, {400, 600}});
  EXPECT_FALSE(answers());
  EXPECT_EQ(ui.events.selected(), nullptr) << "also once the window has gone";
  window.SetTakesHits(false);
  EXPECT_TRUE(answers());
  root->Add<CanvasGroup>().SetTakesHits(false);
  EXPECT_FALSE(answers()) << "a screen that waits";
}

TEST_F(ControlsTest, AToggleGroupKeepsOneOn) {
  Toggle* toggles[3];
  std::vector<std::string> story;
  auto& group = root->Add<ToggleGroup>();
  for (int i = 0; i < 3; ++i) {
    toggles[i] = &Make("toggle", {{i * 50, 0}, {i * 50 + 50, 50}}).object().Add<Toggle>();
    toggles[i]->onValueChanged.Add(
        [&, i](bool on) { story.push_back(std::to_string(i) + (on ? " on" : " off")); });
    toggles[i]->SetGroup(&group);
  }
  toggles[0]->SetSilently(true);
  EXPECT_THAT(story, IsEmpty());
  Tap({60, 10});
  Tap({60, 10});  // the last active toggle can't be switched off
  EXPECT_THAT(story, ElementsAre("1 on", "0 off"));
  EXPECT_EQ(group.on(), toggles[1]);
  group.allowsNone = true;
  Tap({60, 10});
  EXPECT_EQ(group.on(), nullptr);
}

TEST_F(ControlsTest, ASliderFollowsFingerAndCode) {
  Object& object = Make("slider", {{0, 0}, {200, 20}}).object();
  auto& slider = object.Add<Slider>();
  Rect& handle = Object::Create("handle", &object).Add<Rect>();
  handle.SetSizeDelta({20, 0});
  slider.handle = handle;
  std::vector<float> values;
  slider.onValueChanged.Add([&](float v) { values.push_back(v); });
  slider.SetRange(0, 10);
  slider.SetWholeNumbers(true);
  Press({101, 10});
  Press({158, 10});
  Release({158, 10});
  slider.SetSilently(3);
  EXPECT_FLOAT_EQ(handle.corners()[0].x, 50) << "20 wide around 60";
  slider.Set(30);
  slider.Set(10);
  slider.SetRange(0, 5);
  EXPECT_THAT(values, ElementsAre(5, 8, 10, 5));
  Press({195, 10});  // a press on the left half of the handle doesn't move it
  EXPECT_THAT(values.size(), 4u);
  Press({155, 10});
  EXPECT_THAT(slider.value(), FloatEq(4));
}

TEST_F(ControlsTest, AScrollbarFollowsTheFingerInSteps) {
  Object& object = Make("bar", {{0, 0}, {20, 200}}).object();
  auto& bar = object.Add<Scrollbar>();
  bar.handle = Object::Create("handle", &object).Add<Rect>();
  bar.handle->SetSizeDelta({0, 0});
  bar.SetDirection(SlideDirection::BottomToTop);
  bar.SetSize(.25f);
  EXPECT_EQ(bar.handle->corners()[2].y, 50);
  Press({10, 10});
  Press({10, 85});
  EXPECT_THAT(bar.value(), FloatEq(.5f)) << "75 of 150";
  Release({10, 85});

  Press({10, 175});
  EXPECT_THAT(bar.value(), FloatEq(1)) << "a press beside the handle moves it there";
  Press({10, 100});
  EXPECT_THAT(bar.value(), FloatEq(.5f)) << "and it follows from there";
  Release({10, 100});
  bar.SetSteps(5);
  bar.SetSilently(.625f);
  EXPECT_THAT(bar.value(), FloatEq(.5f)) << "halves to the even step";
  bar.minimumSize = .01f;
  bar.SetSize(.001f);
  EXPECT_THAT(bar.size(), FloatEq(.01f));
}

class InputFieldTest : public CanvasTest {
 protected:
  struct FakeKeyboard : Keyboard {
    void StartWriting(glm::vec2 word, float height) override {
      caret = word;
      top = word.y + height;
    }
    void StopWriting() override { caret.reset(); }
    std::string clipboard() override { return clip; }
    void SetClipboard(const std::string& text) override { clip = text; }
    std::optional<glm::vec2> caret;
    float top = 0;
    std::string clip;
  };

  InputFieldTest() {
    ui.events.keyboard = keyboard;
    Object& object = Make("field", {{0, 0}, {200, 40}}).object();
    field = object.Add<InputField>();
    field->label = Make<Text>("label", {{0, 0}, {200, 40}}, &object);
    field->label->SetFontSize(10);
    field->onEndEdit.Add([this](const std::string& text) { ended.push_back(text); });
    field->onValueChanged.Add([this](const std::string&) { ++changes; });
  }
  void Write(const std::string& text) { ui.events.Feed(TextEvent{text}); }
  void Compose(const std::string& text, int cursor = 0, int length = 0) {
    ui.events.Feed(ComposeEvent{text, cursor, length});
  }
  void Hit(Key key) {
    ui.events.Feed(KeyEvent{key, true});
    ui.events.Feed(KeyEvent{key, false});
  }
  void HitWith(const std::vector<Key>& held, Key key) {
    for (Key each : held) ui.events.Feed(KeyEvent{each, true});
    Hit(key);
    for (Key each : held) ui.events.Feed(KeyEvent{each, false});
  }

  std::shared_ptr<FakeKeyboard> keyboard = std::make_shared<FakeKeyboard>();
  Ref<InputField> field;
  std::vector<std::string> ended;
  int changes = 0;
};

TEST_F(InputFieldTest, WritesThroughAnInputMethod) {
  Write("x");
  EXPECT_EQ(field->text(), "") << "nobody has tapped it";
  Tap({100, 20});
  ASSERT_TRUE(field->isFocused());
  Write("や");
  Compose("まd", 2);
  EXPECT_EQ(field->text(), "や");
  EXPECT_EQ(field->label->text(), "やまd");
  Hit(Key::Backspace);
  Hit(Key::Return);  // the input method takes both keys, not the field
  EXPECT_TRUE(field->isFocused());
  Compose("");
  Write("山田");
  EXPECT_EQ(field->text(), "や山田");
  EXPECT_EQ(keyboard->caret->x, 30);
  Hit(Key::Return);
  EXPECT_THAT(ended, ElementsAre("や山田"));
  EXPECT_FALSE(field->wasCancelled());
  EXPECT_FALSE(keyboard->caret);
  EXPECT_EQ(changes, 2);
}

TEST_F(InputFieldTest, EndsByATapElsewhereOrIsTakenBack) {
  field->SetSilently("あ");
  Tap({100, 20});
  Write("い");
  field->EndEdit(true);
  EXPECT_TRUE(field->wasCancelled());
  EXPECT_EQ(field->text(), "あ");
  Tap({150, 20});
  Write("う");
  Tap({300, 300});
  EXPECT_FALSE(field->wasCancelled());
  EXPECT_THAT(ended, ElementsAre("あ", "あう"));
}

TEST_F(InputFieldTest, TheFirstPressPlacesTheCaretAndADragSelects) {
  field->SetSilently(std::string(30, 'a') + "bc");  // longer than the field
  Press({41, 20});
  EXPECT_EQ(field->caret(), 4u);
  EXPECT_EQ(field->label->rect().anchoredPosition(), glm::vec2(0, 0)) << "the text stands still";
  Press({71, 20});
  Release({71, 20});
  EXPECT_EQ(field->anchor(), 4u);
  EXPECT_EQ(field->caret(), 7u);
  HitWith({Key::LeftCtrl}, Key::X);
  EXPECT_EQ(keyboard->clip, "aaa");
  EXPECT_EQ(field->caret(), 4u);
  Tap({300, 300});
  ui.events.Feed({.id = 1, .position = {41, 20}, .button = 2, .pressed = true});
  EXPECT_FALSE(field->isFocused()) << "the right button is for something else";
}

TEST_F(InputFieldTest, TheWheelScrollsSeveralLinesUntilSomethingIsTyped) {
  Object& list = Make("list", {{0, 0}, {400, 600}}).object();
  int turned = 0;
  list.Add<PointerTrigger>().Add(PointerTrigger::Wheel, [&](PointerEvent&) { ++turned; });
  field->object().SetParent(&list);
  const auto turn = [&](float notches) {
    ui.events.Feed({.position = {100, 20}, .wheel = {0, notches}});
    return field->label->rect().anchoredPosition().y;
  };
  field->SetSilently("a\nb\nc\nd\ne\nf\ng\nh");
  turn(-1);
  EXPECT_EQ(turned, 1) << "one line has nothing to scroll";
  field->multiLine = true;
  field->SetSilently("a\nb\nc\nd\ne\nf\ng\nh\ni");
  EXPECT_GT(turn(-1), 10);
  const float lowest = turn(-20);
  EXPECT_EQ(turn(-1), lowest);
  Press({5, 20});
  Release({5, 20});
  EXPECT_GT(field->caret(), 8u) << "what is seen there";
  EXPECT_EQ(turn(20), 0);
  Write("x");
  EXPECT_GT(field->label->rect().anchoredPosition().y, 10) << "where it is written";
  EXPECT_EQ(turned, 1);
}

TEST_F(InputFieldTest, ATapElsewhereKeepsWhatIsStillComposed) {
  Tap({100, 20});
  Write("や");
  Compose("まみち", 3);
  Tap({300, 300});
  EXPECT_THAT(ended, ElementsAre("やまみち"));
  EXPECT_EQ(field->text(), "やまみち");
  EXPECT_FALSE(keyboard->caret);
}

TEST_F(InputFieldTest, ThePageReadsWhatWasStillComposedWhenItCloses) {
  struct Page : Component {
    const InputField* field = nullptr;
    std::string* read = nullptr;
    void OnDestroy() override { *read = field->text(); }
  };
  auto& page = root->Add<Page>();
  std::string read;
  page.field = field.get();
  page.read = &read;
  field->Focus();
  Compose("やま", 2);
  Destroy(*root);
  Frame();
  EXPECT_EQ(read, "やま");
  EXPECT_THAT(ended, IsEmpty());
}

TEST_F(InputFieldTest, CaretStaysInSightOfALongText) {
  const auto typesAt = [this] { return glm::ivec2(*keyboard->caret); };
  Tap({100, 20});
  Write(std::string(30, 'a'));
  EXPECT_EQ(typesAt().x, 198);
  Hit(Key::Home);
  EXPECT_EQ(typesAt().x, 0);
  Hit(Key::End);
  for (int i = 0; i < 20; ++i) Hit(Key::Backspace);
  EXPECT_EQ(typesAt().x, 100) << "all of it has room";
  Hit(Key::Return);

  field->multiLine = true;
  Tap({100, 20});
  for (int i = 0; i < 9; ++i) Hit(Key::Return);
  EXPECT_EQ(typesAt(), glm::ivec2(0, 0));
  HitWith({Key::LeftCtrl}, Key::Home);
  EXPECT_GT(typesAt().y, 20);
  Tap({300, 300});
  EXPECT_EQ(field->label->rect().anchoredPosition(), glm::vec2(0, 0)) << "from its beginning";
}

TEST_F(InputFieldTest, TakesKeysWhileAnyOfItIsInSight) {
  Object& list = Make("list", {{0, 0}, {200, 10}}).object();
  field->object().SetParent(&list);
  list.Add<Mask>();
  field->Focus();
  Write("a");
  EXPECT_EQ(field->text(), "a");
  Make("window", {{0, 0}, {400, 600}});
  Write("b");
  EXPECT_THAT(ended, ElementsAre("a"));
}

TEST_F(InputFieldTest, LimitsAndFiltersCountCharacters) {
  field->characterLimit = 4;
  field->filter = [](std::u32string_view, std::size_t, char32_t c) {
    return c == U'x' ? 0 : c == U'a' ? U'b' : c;
  };
  Tap({100, 20});
  Write("xa日\n本語😀");
  EXPECT_EQ(field->text(), "b日本語");
  field->Set("1234567");
  EXPECT_EQ(field->text(), "1234");
}

// Text may reach the limit of a field when it is typed, pasted or composed.
TEST_F(InputFieldTest, WhatFindsNoRoomIsTold) {
  std::vector<std::size_t> told;
  field->onFull.Add([&](std::size_t characters) { told.push_back(characters); });
  field->characterLimit = 4;
  Tap({100, 20});
  Write("やまみち\n");
  EXPECT_THAT(told, IsEmpty()) << "all of it is there, but for a line that the field doesn't have";
  Write("を");
  Hit(Key::Backspace);
  Compose("さんぽ", 3);
  Compose("");
  Write("だ");
  keyboard->clip = "を歩く";
  ui.events.Feed(KeyEvent{Key::LeftCtrl, true});
  Hit(Key::V);
  Tap({300, 300});
  EXPECT_THAT(told, ElementsAre(4, 0, 6, 0, 4)) << "and it stays until something else is written";
  field->Set("");
  EXPECT_EQ(told.back(), 0);
}

TEST_F(InputFieldTest, ReturnGoesOnWithTheNextFieldAndEndsTheLast) {
  InputField& last = Make("last", {{0, 100}, {200, 140}}).object().Add<InputField>();
  int returns = 0;
  for (InputField* one : {&*field, &last}) one->onReturn.Add([&] { ++returns; });
  last.SetSilently("b");
  field->Focus();
  Compose("a");
  Hit(Key::Return);
  EXPECT_TRUE(field->isFocused()) << "the input method takes its word";
  Compose("");
  Write("a");
  Hit(Key::Return);
  ui.events.Feed(KeyEvent{Key::Return, true, true});  // held longer, it doesn't end the next field, too
  Write("c");
  EXPECT_EQ(field->text() + " " + last.text(), "a bc");
  EXPECT_EQ(returns, 0);
  Hit(Key::Return);
  EXPECT_FALSE(last.isFocused());
  EXPECT_EQ(returns, 1);
}

TEST_F(InputFieldTest, AHeldReturnBreaksLinesOnlyWhereItWasPressed) {
  InputField& text = Make("text", {{0, 100}, {200, 140}}).object().Add<InputField>();
  text.multiLine = true;
  const auto hold = [&] {
    for (const bool repeat : {false, true, true}) ui.events.Feed(KeyEvent{Key::Return, true, repeat});
    return text.text();
  };
  field->Focus();
  EXPECT_EQ(hold(), "") << "it has led here";
  EXPECT_EQ(hold(), "\n\n\n");
}

TEST_F(InputFieldTest, TabLeadsThroughTheFieldsOfAForm) {
  const auto add = [this](float y) -> InputField& {
    return Make("field", {{0, y}, {200, y + 40}}).object().Add<InputField>();
  };
  InputField &second = add(100), &covered = add(200), &off = add(300), &last = add(400);
  Make("window", {{0, 190}, {400, 250}});
  off.SetInteractable(false);
  field->Focus();
  Write("a");
  Compose("b");
  Hit(Key::Tab);
  EXPECT_TRUE(field->isFocused()) << "the input method goes through its list";
  Compose("");
  Hit(Key::Tab);
  EXPECT_THAT(ended, ElementsAre("a"));
  EXPECT_TRUE(second.isFocused());
  Hit(Key::Tab);
  EXPECT_TRUE(last.isFocused());
  Hit(Key::Tab);
  EXPECT_TRUE(field->isFocused());
  ui.events.Feed(KeyEvent{Key::LeftShift, true});
  Hit(Key::Tab);
  Hit(Key::Tab);
  EXPECT_TRUE(second.isFocused());
  EXPECT_FALSE(covered.isFocused());
}

TEST_F(InputFieldTest, KeysMoveThroughLinesAndWords) {
  struct Case {
    std::size_t from;
    std::vector<Key> held;
    Key key;
    std::size_t to;
  };
  field->multiLine = true;
  field->label->rect().SetSize({50, 60});
  field->SetSilently("散歩の途中で見た\nab c");  // wraps into three lines: 散歩の|途中で見た|ab c
  field->Focus();
  for (const auto& [from, held, key, to] : std::vector<Case>{{1, {}, Key::End, 3},
                                                             {6, {}, Key::Home, 3},
                                                             {6, {}, Key::End, 8},
                                                             {10, {}, Key::Home, 9},
                                                             {10, {}, Key::End, 13},
                                                             {6, {Key::LeftCtrl}, Key::Home, 0},
                                                             {6, {Key::LeftCtrl}, Key::End, 13},
                                                             {0, {Key::LeftCtrl}, Key::Right, 2},
                                                             {2, {Key::LeftCtrl}, Key::Right, 3},
                                                             {8, {Key::LeftCtrl}, Key::Right, 11},
                                                             {12, {Key::LeftCtrl}, Key::Left, 9},
                                                             {5, {Key::LeftCtrl}, Key::Left, 3}}) {
    field->SelectText(from, from);
    HitWith(held, key);
    EXPECT_EQ(field->caret(), to) << "from " << from;
    EXPECT_EQ(field->anchor(), to);
  }
  field->SelectText(1, 1);
  Hit(Key::End);
  EXPECT_EQ(keyboard->caret->x, 30) << "behind の, not before 途";
  Hit(Key::Down);
  HitWith({Key::LeftShift, Key::LeftCtrl}, Key::Left);
  EXPECT_EQ(field->caret(), 5u);
  EXPECT_EQ(field->anchor(), 6u);
}

TEST_F(InputFieldTest, ADoubleClickTakesAWord) {
  field->SetSilently("散歩の途中");
  field->Focus();
  for (const float x : {31.f, 49.f}) {  // the left and the right end of 途中
    Tap({150, 20});
    Tap({x, 20});
    EXPECT_EQ(field->anchor(), field->caret());
    Tap({x, 20});
    EXPECT_EQ(field->anchor(), 3u) << x;
    EXPECT_EQ(field->caret(), 5u) << x;
  }
}

TEST_F(InputFieldTest, ChangesGoBackAndComeAgain) {
  field->SetSilently("あ");
  field->Focus();
  const auto goBack = [&] { HitWith({Key::LeftCtrl}, Key::Z); };
  for (const char* letter : {"a", "b", " ", "c"}) Write(letter);
  Write("散歩");
  HitWith({Key::LeftCtrl}, Key::A);
  Hit(Key::Delete);
  std::vector<std::string> texts;
  for (int i = 0; i < 7; ++i) {
    goBack();
    texts.push_back(field->text());
  }
  EXPECT_THAT(texts, ElementsAre("あab c散歩", "あab c", "あab ", "あab", "あ", "あ", "あ"));
  for (int i = 0; i < 3; ++i) HitWith({Key::LeftShift, Key::LeftCtrl}, Key::Z);
  EXPECT_EQ(field->text(), "あab c");
  Write("d");
  HitWith({Key::LeftShift, Key::LeftCtrl}, Key::Z);
  EXPECT_EQ(field->text(), "あab cd") << "what was undone is over";
  field->Set("another");
  goBack();
  EXPECT_EQ(field->text(), "another");
}

TEST_F(InputFieldTest, WhatReadsAsOneCharacterGoesAsOne) {
  field->Focus();
  for (const char* one : {"ﾊﾟ", "👨‍👩‍👧", "🇯🇵", "👍🏽", "か\u3099", "❤️", "1️⃣"}) {
    field->Set(std::string("🇫🇷") + one + "x");
    HitWith({Key::LeftCtrl}, Key::End);
    Hit(Key::Left);
    Hit(Key::Backspace);
    EXPECT_EQ(field->text(), "🇫🇷x") << one;
    Hit(Key::Left);
    Hit(Key::Delete);
    EXPECT_EQ(field->text(), "x");
  }
}

TEST_F(InputFieldTest, TheInputMethodLearnsWhereTheWordStands) {
  Tap({100, 20});
  Write("や");
  Compose("やまみち", 4);
  EXPECT_EQ(keyboard->caret->x, 10) << "where the word begins";
  Compose("山路を歩く", 3, 2);
  EXPECT_EQ(keyboard->caret->x, 40) << "before 歩く";
  EXPECT_FLOAT_EQ(keyboard->top - keyboard->caret->y, 12) << "a line";
  field->multiLine = true;
  field->label->rect().SetSize({50, 60});
  Compose("東京都庁舎前", 0, 6);  // wraps into three lines: や|東京都庁舎|前
  EXPECT_FLOAT_EQ(keyboard->top - keyboard->caret->y, 24) << "both lines";
}

TEST_F(InputFieldTest, EditsInTheMiddle) {
  field->SetSilently("あいうえ");
  Tap({100, 20});
  Press({21, 35});  // before う, as characters are ten units wide
  Release({21, 35});
  Write("x");
  EXPECT_EQ(field->text(), "あいxうえ");
  Hit(Key::Backspace);
  Hit(Key::Delete);
  EXPECT_EQ(field->text(), "あいえ");
  ui.events.Feed(KeyEvent{Key::LeftShift, true});
  Hit(Key::Home);
  ui.events.Feed(KeyEvent{Key::LeftShift, false});
  ui.events.Feed(KeyEvent{Key::LeftCtrl, true});
  Hit(Key::X);
  EXPECT_EQ(field->text(), "え");
  EXPECT_EQ(keyboard->clip, "あい");
  Hit(Key::V);
  Hit(Key::V);
  EXPECT_EQ(field->text(), "あいあいえ");
}

}  // namespace
