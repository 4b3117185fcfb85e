#include "app/boot/location_question.h"
#include "app/help_desk/help_desk.h"
#include "engine/canvas/pointer.h"
#include "engine/scene/maths.h"
#include "save/settings.h"
#include "screens/kit/screen_template.h"
#include "screens/title/title_screen.h"
#include "state/game/game.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/gradation_image.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;
using theme::ButtonStyle;
using theme::Icon;

namespace {

constexpr Colour kClear = theme::Rgb(0xFFFDF8, 0), kVeil = theme::Rgb(0xFFFDF8, .93f);

// The name over the sky, on paper that fades into the map.
void AddName(TitleScreen& screen, Object& room) {
  constexpr float kHeight = 306, kWidest = 4000;
  Object& veil = Object::Create("Veil", &room);
  auto& paper = veil.Add<ui::GradationImage>();
  paper.SetGradations({{0, kClear}, {.1f, kVeil}});  // from left to right: turned, from below upwards
  paper.SetTakesHits(false);
  paper.rect().Place({.5f, 1}, {0, -kHeight / 2}, {kHeight, kWidest});
  veil.SetLocalRotation(FromEuler({0, 0, 90}));
  Object& name = theme::AddGameName(room);
  Text& line = theme::AddText(name, "Line", "", theme::kTextSize, theme::kInk);
  line.rect().Place({.5f, 0}, {0, 18}, {theme::kColumnWidth, 40});
  line.object().Add<ui::Localize>("TITLE_LINE");
  screen.m_Name = line.rect();
}

theme::LabelledButton AddWide(Object& parent, const char* name, const char* textId, ButtonStyle style,
                              float height) {
  const auto button = theme::AddButton(parent, name, "", style);
  button.rect.Place({.5f, 0}, {0, height}, {360, 76});
  button.label.object().Add<ui::Localize>(textId);
  button.button.object().Add<ui::ButtonClickSound>();
  return button;
}

void AddSmall(Object& row, const char* textId, Icon icon, int place, std::function<void()> onClick) {
  constexpr float kStep = 122;
  Object& item = Object::Create(textId, &row);
  RectOf(item).Place({.5f, .5f}, {(place - 1.5f) * kStep, 0}, {kStep, 92});
  Button& button = theme::AddIconButton(item, "Button", icon, 56);
  RectOf(button.object()).SetAnchoredPosition(glm::vec2(0, 16));
  button.onClick.AddFixed(std::move(onClick));
  button.object().Add<ui::ButtonClickSound>();
  Text& label = theme::AddText(item, "Text", "", 16);
  label.rect().Place({.5f, 0}, {0, 12}, {kStep, 24});
  label.object().Add<ui::Localize>(textId);
}

void AddStart(TitleScreen& screen, Object& room) {
  Object& base = Object::Create("Start", &room);
  RectOf(base).Fill();
  screen.m_StartBase = base;
  const auto start = AddWide(base, "ButtonStart", "TITLE_START", ButtonStyle::Primary, 236);
  start.button.onClick.AddFixed([&screen] { screen.OnClickStart(); });
  screen.m_ButtonStart = start.button;
  Object& waiting = theme::AddCard(base, "GpsInitializing", {}).object();
  RectOf(waiting).Place({.5f, 0}, {0, 308}, {360, 44});
  Text& words = theme::AddText(waiting, "Text", "", theme::kSmallSize);
  words.rect().Fill();
  words.object().Add<ui::Localize>("TITLE_WAIT_FOR_POSITION");
  screen.m_GpsInitializing = waiting;

  Object& card = theme::AddCard(base, "Menu", {}).object();
  RectOf(card).Place({.5f, 0}, {0, 86}, {516, 156});
  Object& row = Object::Create("Buttons", &card);
  RectOf(row).Place({.5f, 1}, {0, -58}, {516, 116});
  AddSmall(row, "TITLE_TAKE_OVER", Icon::Person, 0, [&screen] { screen.OnClickTakeoverAccount(); });
  const app::HelpDesk desk(screen.m_Game);
  AddSmall(row, "TITLE_NEWS", Icon::Info, 1, [desk] { desk.ShowNews(); });
  AddSmall(row, "TITLE_INQUIRY", Icon::Mail, 2,
           [desk] { desk.ShowInquiry(app::HelpDesk::InquiryFrom::Title); });
  AddSmall(row, "TITLE_CLEAR_CACHE", Icon::Again, 3, [&screen] { screen.OnClickClearDataCache(); });

  Text& version = theme::AddText(card, "TextVersion", "", 16, theme::kInkSoft);
  version.rect().Place({.5f, 0}, {0, 22}, {400, 28});
  screen.m_TextVersion = version;
  Button& details = theme::AddIconButton(base, "ButtonQADetail", Icon::Settings, 44);
  RectOf(details.object()).Place({1, 0}, {-36, 28}, glm::vec2(44));
  details.onClick.AddFixed([&screen] { screen.OnClickQADetail(); });
  screen.m_ButtonQADetail = details;
}

// A box to tick, and the text that it is about.
Toggle& AddAgreement(Object& card, const char* textId, std::function<void()> onRead, float height) {
  Image& row = theme::AddArea(card, textId, {440, 68});
  row.rect().Place({.5f, 1}, {0, -height}, {440, 68});
  Toggle& toggle = theme::AddToggle(row.object(), "Toggle");
  RectOf(toggle.object()).Place({0, .5f}, {38, 0}, glm::vec2(44));
  Text& words =
      theme::AddText(row.object(), "Text", "", theme::kTextSize, theme::kInk, TextAnchor::MiddleLeft);
  words.rect().Fill(76, 0, 76, 0);
  words.object().Add<ui::Localize>(textId);
  row.object().Add<PointerTrigger>().Add(PointerTrigger::Click,
                                         [&toggle](const PointerEvent&) { toggle.Set(!toggle.isOn()); });
  Button& read = theme::AddIconButton(row.object(), "ButtonRead", Icon::Next, 48);
  RectOf(read.object()).Place({1, .5f}, {-38, 0}, glm::vec2(48));
  read.onClick.AddFixed(std::move(onRead));
  return toggle;
}

void AddConsent(TitleScreen& screen, Object& room) {
  Object& card = theme::AddCard(room, "Consent", {}).object();
  RectOf(card).SetPivot({.5f, 0});
  RectOf(card).Place({.5f, 0}, {0, 40}, {500, 344});
  Text& title = theme::AddTitle(card, "TextTitle", "");
  title.rect().Place({.5f, 1}, {0, -44}, {460, 44});
  title.object().Add<ui::Localize>("TITLE_CONSENT");
  const auto read = [desk = app::HelpDesk(screen.m_Game)](app::HelpDesk::Placement article) {
    return [desk, article] { desk.ShowByPlacement(article); };
  };
  screen.m_ToggleTermsOfService =
      AddAgreement(card, "OPTION_TERMS", read(app::HelpDesk::Placement::Terms), 118);
  screen.m_TogglePrivacyPolicy =
      AddAgreement(card, "OPTION_PRIVACY", read(app::HelpDesk::Placement::PrivacyPolicy), 196);
  const auto confirm = AddWide(card, "ButtonConfirmation", "TITLE_AGREE", ButtonStyle::Primary, 58);
  confirm.button.onClick.AddFixed([&screen] { screen.OnClickConfirmation(); });
  screen.m_ButtonConfirmation = confirm.button;
  card.SetActive(false);
  screen.m_ConsentBase = card;
}

}  // namespace

void AddTitleScreen(state::Game& game) {
  AddScreen<TitleScreen>(game, {.name = "Title", .showsField = true, .followsPlayer = false},
                         {.paper = false}, [](TitleScreen& screen, Object& room) {
                           screen.object().Add<app::LocationQuestion>();
                           AddName(screen, room);
                           AddStart(screen, room);
                           AddConsent(screen, room);
                         });
}

}  // namespace screens
