#include "screens/kit/screen_template.h"
#include "screens/treasure_box/box_screen.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

// The whole picture skips what goes by itself.
struct SkipArea : GraphicCast, ClickHandler {
  void OnPointerClick(PointerEvent&) override { stage->Skip(); }
  Ref<BoxStage> stage;
};

Text& AddName(Object& room, const char* name, float up, float size) {
  Text& text = theme::AddText(room, name, "", size, theme::kOnColour);
  text.rect().Place({.5f, 0}, {0, up}, {theme::kColumnWidth, size * 1.6f});
  return text;
}

void Build(BoxScreen& screen, Object& room) {
  constexpr float kPicture = 240, kPictureUp = 250, kPopTime = 1;
  screen.m_Stage = AddBoxStage(screen.object());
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

  constexpr float kFoot = theme::kMargin, kButton = theme::kButtonHeight;
  BoxResults& results = AddBoxResults(room);
  RectOf(results.object()).SetAnchors({.5f, 0});
  RectOf(results.object()).SetAnchoredPosition(glm::vec2(0, kFoot + kButton + theme::kGap));
  screen.m_Results = results;
  const auto back = theme::AddButton(room, "ButtonBack", "", theme::ButtonStyle::Primary);
  back.rect.Place({.5f, 0}, {0, kFoot + kButton / 2}, {300, kButton});
  back.label.object().Add<ui::Localize>("SYSTEM_BUTTON_BACK").OnLocalize();
  back.button.onClick.AddFixed([&screen] { screen.OnClickBack(); });
  back.button.object().Add<ui::ButtonClickSound>(ui::SoundSetting::Type::Cancel);
  back.button.object().SetActive(false);
  screen.m_BackButton = back.button.object();
}

}  // namespace

void AddBoxScreens(state::Game& game) {
  for (const char* name : {"TreasureBoxOpening", "GachaBoxOpening"})
    AddScreen<BoxScreen>(game, {.name = name}, {.paper = false}, Build);
}

}  // namespace screens
