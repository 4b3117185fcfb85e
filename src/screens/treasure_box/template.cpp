#include "screens/kit/screen_template.h"
#include "screens/treasure_box/box_screen.h"
#include "state/game/game.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"
#include "ui/widgets/answers.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

// Covers the whole screen, so that a tap anywhere skips the animation.
struct SkipArea : GraphicCast, ClickHandler {
  void OnPointerClick(PointerEvent&) override { stage->Skip(); }
  Ref<BoxStage> stage;
};

Text& AddName(Object& room, const char* name, float up, float size) {
  Text& text = theme::AddText(room, name, "", size, theme::kOnColour);
  text.rect().Place({.5f, 0}, {0, up}, {theme::kColumnWidth, size * 1.6f});
  return text;
}

constexpr float kFoot = theme::kMargin, kButton = theme::kButtonHeight;

// Adds a button at the lower edge. `aside` is its distance from the middle.
Button& AddButton(Object& parent, const char* name, const char* textId, theme::ButtonStyle style,
                  float aside) {
  constexpr float kWidth = 240;
  const auto button = theme::AddButton(parent, name, "", style);
  button.rect.Place({.5f, 0}, {aside, kFoot + kButton / 2}, {kWidth, kButton});
  button.label.object().Add<ui::Localize>(textId).OnLocalize();
  return button.button;
}

// Adds the buttons for more boxes. The right one goes on to the next box.
void AddNextButtons(BoxScreen& screen, Object& room) {
  constexpr float kAside = 128;
  Object& buttons = Object::Create("NextButtons", &room);
  RectOf(buttons).Fill();
  AddButton(buttons, "ButtonOpenAll", "TREASURE_BOX_OPEN_ALL", theme::ButtonStyle::Secondary, -kAside)
      .onClick.AddFixed([&screen] { screen.OnClickNext(true); });
  Button& next = AddButton(buttons, "ButtonNext", "SYSTEM_BUTTON_NEXT", theme::ButtonStyle::Primary, kAside);
  next.onClick.AddFixed([&screen] { screen.OnClickNext(false); });
  next.object().Add<ui::Answers>();
  buttons.SetActive(false);
  screen.m_NextButtons = buttons;
}

void Build(BoxScreen& screen, Object& room) {
  constexpr float kPicture = 240, kPictureUp = 250, kPopTime = 1;
  screen.m_Stage = AddBoxStage(screen.object(), screen.map);
  SkipArea& skip = Object::Create("SkipArea", &room).Add<SkipArea>();
  skip.rect().Fill();
  skip.stage = *screen.m_Stage;

  ui::GamePicture& picture = ui::AddGamePicture(room, kPicture);
  picture.rect().SetAnchoredPosition(glm::vec2(0, kPictureUp));
  screen.m_Picture = picture;
  auto& pop = picture.object().Add<ui::TweenScale>();
  pop.m_Start = glm::vec3(.1f);
  pop.m_End = glm::vec3(1);
  pop.m_AnimationTime = kPopTime;
  pop.m_AnimationCurve = Curve({{0, 0, 0, 6}, {.3f, 1.12f, 0, 0}, {.45f, 1, 0, 0}, {1, 1, 0, 0}});
  screen.m_PictureTween = pop;
  screen.m_TextName = AddName(room, "TextName", 210, theme::kTitleSize);
  theme::Embolden(*screen.m_TextName);
  screen.m_TextName2 = AddName(room, "TextName2", 166, theme::kTextSize);
  // Heights of the two texts along the upper edge.
  constexpr float kNumber = 40, kLosses = 110;
  screen.m_TextNumber = AddName(room, "TextNumber", 0, theme::kTextSize);
  screen.m_TextNumber->rect().Place({.5f, 1}, {0, -theme::kMargin - kNumber / 2},
                                    {theme::kColumnWidth, kNumber});
  screen.m_TextLosses = AddName(room, "TextLosses", 0, theme::kSmallSize);
  screen.m_TextLosses->rect().Place({.5f, 1}, {0, -theme::kMargin - kNumber - kLosses / 2},
                                    {theme::kColumnWidth, kLosses});

  BoxResults& results = AddBoxResults(room);
  RectOf(results.object()).SetAnchors({.5f, 0});
  RectOf(results.object()).SetAnchoredPosition(glm::vec2(0, kFoot + kButton + theme::kGap));
  screen.m_Results = results;
  AddNextButtons(screen, room);
  Button& back = AddButton(room, "ButtonBack", "SYSTEM_BUTTON_BACK", theme::ButtonStyle::Primary, 0);
  back.onClick.AddFixed([&screen] { screen.OnClickBack(); });
  back.object().Add<ui::ButtonClickSound>(ui::SoundSetting::Type::Cancel);
  back.object().Add<ui::Answers>();
  back.object().SetActive(false);
  screen.m_BackButton = back.object();
}

}  // namespace

void AddBoxScreens(state::Game& game, const field::Map& map) {
  for (const char* name : {TreasureBoxOpening::kName, GachaBoxOpening::kName})
    AddScreen<BoxScreen>(game, map, {.name = name}, {.paper = false}, Build);
}

}  // namespace screens
