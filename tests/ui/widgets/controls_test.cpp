/*
 * Taps and sets small controls on a test canvas and checks what they show, what they report and
 * which sounds they ask for. The fixture replaces the global sound hook with a list, so a sound is
 * just its id. Further tests cover a sort panel from opening to its destruction, a gliding
 * progress bar, sprite and colour tables, and layout around a covered strip of the screen.
 */
#include "engine/canvas/slider.h"
#include "engine/canvas/toggle.h"
#include "engine/input/input.h"
#include "engine/render/texture.h"
#include "tests/engine/canvas/canvas_test.h"
#include "ui/roots/back_key.h"
#include "ui/tweens/tweens.h"
#include "ui/widgets/download_progress.h"
#include "ui/widgets/hooks.h"
#include "ui/widgets/safe_area.h"
#include "ui/widgets/sort_filter.h"
#include "ui/widgets/sound_setting.h"
#include "ui/widgets/sprite_table.h"
#include "ui/widgets/state_colour.h"
#include "ui/widgets/switch.h"

using namespace ui;
using namespace engine;
using testing::ElementsAre;

namespace {

class WidgetsTest : public CanvasTest {
 protected:
  WidgetsTest() {
    // The hook is global and this lambda holds the fixture, so the destructor has to clear it
    // before the next test.
    hooks.playSound = [this](const std::string& id) { sounds.push_back(id); };
  }
  ~WidgetsTest() override { hooks.playSound = nullptr; }
  template <class T>
  T& Control() {
    // Covers the point (10, 10) at which the tests tap.
    return Make<Graphic>("control", {{0, 0}, {50, 50}}).object().Add<T>();
  }

  std::vector<std::string> sounds;
};

TEST_F(WidgetsTest, ControlsSoundByTheirKind) {
  Button& button = Control<Button>();
  button.object().Add<ButtonClickSound>(SoundSetting::Type::Cancel);
  Frame();
  Tap({10, 10});
  Tap({10, 10});
  EXPECT_THAT(sounds, ElementsAre("SE_CANCEL", "SE_CANCEL"));
  Destroy(button.object());
  Frame(15);  // waits, or the next tap would still count for the old button

  sounds.clear();
  Toggle& toggle = Control<Toggle>();
  auto& sound = toggle.object().Add<ToggleValueChangedSound>();
  sound.m_PlayOff = false;
  sound.m_TypeOn = SoundSetting::Type::SubMenuClose;
  Frame();
  Tap({10, 10});
  Tap({10, 10});
  // The two taps turn the toggle on and off; with m_PlayOff cleared, one of them is heard.
  EXPECT_THAT(sounds, ElementsAre("SE_SUB_MENU_CLOSE"));
  Control<Button>().object().Add<ToggleValueChangedSound>();  // has no effect without a toggle
  Frame();
  // Numbers outside the enum must play nothing, so the count stays at 1.
  for (int beyond : {-1, 23}) SoundSetting::PlaySound(static_cast<SoundSetting::Type>(beyond));
  EXPECT_EQ(sounds.size(), 1u);
}

TEST_F(WidgetsTest, SwitchShowsItsState) {
  Switch& control = Control<Switch>();
  control.m_OnObject = Object::Create("on", &control.object());
  control.m_OffObject = Object::Create("off", &control.object());
  std::vector<bool> told;
  control.onValueChanged.Add([&](bool on) { told.push_back(on); });
  // The second argument keeps the listeners from being told, while the objects shown do change.
  control.Set(true, false);
  EXPECT_TRUE(control.m_OnObject->activeSelf());
  EXPECT_FALSE(control.m_OffObject->activeSelf());
  // The switch is on already, so this is no change and tells nobody. The one entry comes from the
  // tap.
  control.Set(true);
  Tap({10, 10});
  EXPECT_THAT(told, ElementsAre(false));
  control.SetInteractable(false);
  Tap({10, 10});
  // The tap that is refused would have turned it on again.
  EXPECT_FALSE(control.isOn());
}

TEST_F(WidgetsTest, RotationGoesRound) {
  SwitchRotation& control = Control<SwitchRotation>();
  control.m_MaxRotationIndex = 3;
  for (int i = 0; i < 3; ++i) control.m_ShowObjects.push_back(Object::Create("face", &control.object()));
  control.Set(2);
  Tap({10, 10});
  // One further than 2 is 3, the number of places, which goes round to 0.
  EXPECT_EQ(control.rotationIndex(), 0);
  control.Set(-4);
  EXPECT_EQ(control.rotationIndex(), 1);
  EXPECT_FALSE(control.m_ShowObjects[0]->activeSelf());
  EXPECT_TRUE(control.m_ShowObjects[1]->activeSelf());
  control.m_MaxRotationIndex = 0;
  // With no places to go round, any index ends at 0; a remainder by zero would be undefined.
  control.Set(5);
  EXPECT_EQ(control.rotationIndex(), 0);
}

TEST_F(WidgetsTest, SortPanelAnswersWithTheFirstChoice) {
  const Input input{engine};
  auto& backKey = Object::Create("back key").Add<ui::BackKey>();
  // The panel is set up as a template, and the test works with the copy. Its Ref becomes empty
  // when the panel is destroyed, which is checked at the end.
  Ref<SortFilter> panel = Instantiate("panel", root.get(), [](Object& o) {
                            SortFilter& panel = o.Add<SortFilter>();
                            panel.m_CloseButton = Object::Create("close", &o);
                            panel.m_Window = o.Add<TweenWindow>();
                            panel.m_Window->m_Tweeners = {Ref<TweenAnimation>(o.Add<TweenScale>())};
                            // Keeps the close button out of reach until the opening has played.
                            panel.m_Window->m_HiddenWhilePlaying = {*panel.m_CloseButton};
                            for (int i = 0; i < 3; ++i) {
                              panel.m_Toggles.push_back(Object::Create("toggle", &o).Add<Toggle>());
                            }
                          }).Get<SortFilter>();
  int answer = -1;
  std::vector<int> changed;
  panel->onClickClose = [&](int index) {
    answer = index;
    // A listener that fails must not keep the panel from closing.
    throw std::runtime_error("the list is gone");
  };
  panel->onValueChanged = [&](int index, bool) { changed.push_back(index); };
  panel->Open();
  EXPECT_FALSE(panel->m_CloseButton->activeSelf());
  engine.Step(1);
  EXPECT_TRUE(panel->m_CloseButton->activeSelf());
  panel->SetOn(2);
  // There are three toggles, so this index is ignored: no report and no sound.
  panel->SetOn(7);
  EXPECT_THAT(sounds, ElementsAre("SE_POPUP_MESSAGE")) << "nobody has tapped";
  // Set on the toggle itself, this counts as the user's choice. It sounds, unlike SetOn, but both
  // are reported.
  panel->m_Toggles[1]->Set(true);
  EXPECT_THAT(sounds, ElementsAre("SE_POPUP_MESSAGE", "SE_DECIDE"));
  EXPECT_THAT(changed, ElementsAre(2, 1));

  // Must exist before the click, as it waits for the error that the listener throws.
  ExpectError expected("the list is gone");
  panel->OnClickClose();
  // Toggle 1 is the answer, though toggle 2 was chosen before it.
  EXPECT_EQ(answer, 1);
  engine.Step(1);
  EXPECT_FALSE(panel);
  // Once the panel is gone, nothing of it answers the back key.
  EXPECT_FALSE(backKey.PressBackKey());
}

TEST_F(WidgetsTest, DownloadBarGlidesToTheCount) {
  auto& progress = Instantiate("progress", root.get(), [](Object& o) {
                     auto& p = o.Add<DownloadProgress>();
                     p.m_Slider = o.Add<Slider>();
                     p.m_NumberText = Object::Create("number", &o).Add<Text>();
                     p.m_DenomText = Object::Create("of", &o).Add<Text>();
                   }).Get<DownloadProgress>()[0];
  // Before Setup there is no range to show, so the slider must stay at 0.
  progress.UpdateValue(3);
  Frame();
  EXPECT_EQ(progress.m_Slider->value(), 0);
  progress.Setup(10, 200);
  EXPECT_EQ(progress.m_Slider->value(), 10) << "at once";
  EXPECT_EQ(progress.m_DenomText->text(), "200");
  progress.UpdateValue(110);
  // The text jumps to the new count while the slider follows.
  EXPECT_EQ(progress.m_NumberText->text(), "110");
  engine.Step(.1f);
  // After .1 s the bar has covered 28 of the 100 units between 10 and 110.
  EXPECT_NEAR(progress.m_Slider->value(), 38, .1f);
  Frame(90);
  EXPECT_NEAR(progress.m_Slider->value(), 110, .1f);
}

TEST_F(WidgetsTest, SpriteTablesSetWhatTheyHold) {
  // The copy looks the same but has its own address, so comparing pointers tells a and b apart.
  const auto a = std::make_shared<Sprite>(std::make_shared<Texture>(8, 4)), b = std::make_shared<Sprite>(*a);
  Image& image = Make<Image>("image", {{0, 0}, {50, 50}});
  const SpriteTable<int> list(
      std::vector<SpriteTable<int>::Setting>{{a}, {b, Colour(1, 0, 0, 1), glm::vec3(2)}});
  EXPECT_TRUE(list.SetSprite(image, 1));
  // On either side of the list there is nothing to set, and the image keeps what it has.
  for (int beyond : {-1, 2}) EXPECT_FALSE(list.SetSprite(image, beyond));
  EXPECT_EQ(image.sprite(), b);
  EXPECT_EQ(image.colour(), Colour(1, 0, 0, 1));
  EXPECT_EQ(image.object().localScale(), glm::vec3(2));
  FitSpriteSize(image, 2);
  // The factor applies to the width: 8 * 2 = 16, with the height of 4 kept.
  EXPECT_EQ(image.rect().size(), glm::vec2(16, 4));

  SpriteTable<std::string> names({{"walk", {a}}});
  names.clearsForUnknown = true;
  EXPECT_TRUE(names.SetSprite(image, "walk"));
  EXPECT_EQ(image.colour(), Colour(1, 0, 0, 1)) << "no tint of its own";
  // Still returns false, but with clearsForUnknown the sprite is removed and the scale goes back
  // to 1.
  EXPECT_FALSE(names.SetSprite(image, "run"));
  EXPECT_EQ(image.sprite(), nullptr);
  EXPECT_EQ(image.object().localScale(), glm::vec3(1));
}

TEST_F(WidgetsTest, ColoursFollowTheState) {
  const Colour red(1, 0, 0, 1), green(0, 1, 0, 1), white(1);
  Image& image = Make<Image>("image", {{0, 0}, {50, 50}});
  auto& amount = image.object().Add<ImageFillAmountColor>();
  // Here the numbers are lower limits: the highest one reached decides. So .5 gives red, .7 just
  // gives green, and .2 lies below both and gives white.
  amount.m_ColorSettings = {{.3f, red}, {.7f, green}};
  for (const auto& [fill, colour] : {std::pair(.5f, red), {.7f, green}, {.2f, white}}) {
    image.SetFillAmount(fill);
    Frame(5);
    EXPECT_EQ(image.tint(), colour) << fill;
  }

  Slider& slider = Control<Slider>();
  Image& fill = Make<Image>("fill", {{0, 0}, {50, 50}}, &slider.object());
  slider.fill = fill.rect();
  slider.SetRange(0, 10);
  auto& value = slider.object().Add<SliderValueColor>();
  // Here the numbers are upper limits, as shares of the range: the first one not exceeded decides.
  // So 5 of 10 is still red, 5.1 is green, and 9.5 lies above both and gives white.
  value.SetColorSettings({{.5f, red}, {.9f, green}});
  EXPECT_EQ(fill.tint(), red) << "at once";
  for (const auto& [at, colour] : {std::pair(5.1f, green), {5.f, red}, {9.5f, white}}) {
    slider.Set(at);
    Frame(5);
    EXPECT_EQ(fill.tint(), colour) << at;
  }
}

TEST_F(WidgetsTest, HeadersReachIntoTheCoveredStrip) {
  canvas->SetScaleFactor(2);
  // Leaves 80 of the 600 pixels of height uncovered by the safe area. At a scale factor of 2 these
  // are 40 units, so the header grows from 50 to 90.
  safeArea = [] { return Area{{0, 0}, {400, 520}}; };
  Graphic& header = Make("header", {{0, 0}, {50, 50}});
  Graphic& bounds = Make("bounds", {{0, 0}, {50, 50}});
  header.object().Add<SafeAreaHeader>();
  bounds.object().Add<SafeAreaBounds>();
  Frame();
  EXPECT_EQ(header.rect().size(), glm::vec2(50, 90));
  EXPECT_EQ(bounds.rect().anchorMax(), glm::vec2(1, 520 / 600.f));
  // Global like the sound hook, so it must not stay set for later tests.
  safeArea = nullptr;
}

}  // namespace
