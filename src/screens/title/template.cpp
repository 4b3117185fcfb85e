#include "app/help_desk/help_desk.h"
#include "engine/canvas/pointer.h"
#include "engine/scene/maths.h"
#include "screens/kit/screen_template.h"
#include "screens/title/title_screen.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/gradation_image.h"
#include "ui/widgets/sound_setting.h"

namespace App::Sequence::Title {

using namespace engine;
namespace Theme = UI::Theme;
using Theme::ButtonStyle;
using Theme::Icon;

namespace {

constexpr Colour kClear = Theme::Rgb(0xFFFDF8, 0), kVeil = Theme::Rgb(0xFFFDF8, .93f);

// The name over the sky, on paper that fades into the map.
void AddName(Object& room) {
  constexpr float kHeight = 460, kWidest = 4000;
  Object& veil = Object::Create("Veil", &room);
  auto& paper = veil.Add<UI::GradationImage>();
  paper.SetGradations({{0, kClear}, {.42f, kVeil}});  // from left to right: turned, from below upwards
  paper.SetTakesHits(false);
  paper.rect().Place({.5f, 1}, {0, -kHeight / 2}, {kHeight, kWidest});
  veil.SetLocalRotation(FromEuler({0, 0, 90}));
  Object& name = Theme::AddGameName(room);
  Text& line = Theme::AddText(name, "Line", "", Theme::kTextSize, Theme::kInk);
  line.rect().Place({.5f, 0}, {0, 8}, {Theme::kColumnWidth, 40});
  line.object().Add<UI::Localize>("TITLE_LINE");
}

Theme::LabelledButton AddWide(Object& parent, const char* name, const char* textId, ButtonStyle style,
                              float height) {
  const auto button = Theme::AddButton(parent, name, "", style);
  button.rect.Place({.5f, 0}, {0, height}, {360, 76});
  button.label.object().Add<UI::Localize>(textId);
  button.button.object().Add<UI::ButtonClickSound>();
  return button;
}

void AddSmall(Object& row, const char* textId, Icon icon, int place, std::function<void()> onClick) {
  constexpr float kStep = 122;
  Object& item = Object::Create(textId, &row);
  RectOf(item).Place({.5f, .5f}, {(place - 1.5f) * kStep, 0}, {kStep, 92});
  Button& button = Theme::AddIconButton(item, "Button", icon, 56);
  RectOf(button.object()).SetAnchoredPosition(glm::vec2(0, 16));
  button.onClick.AddFixed(std::move(onClick));
  button.object().Add<UI::ButtonClickSound>();
  Text& label = Theme::AddText(item, "Text", "", 16);
  label.rect().Place({.5f, 0}, {0, 12}, {kStep, 24});
  label.object().Add<UI::Localize>(textId);
}

void AddStart(TitleScreen& screen, Object& room) {
  Object& base = Object::Create("Start", &room);
  RectOf(base).Fill();
  screen.m_StartBase = base;
  const auto start = AddWide(base, "ButtonStart", "TITLE_START", ButtonStyle::Primary, 236);
  start.button.onClick.AddFixed([&screen] { screen.OnClickStart(); });
  screen.m_ButtonStart = start.button;
  Object& waiting = Theme::AddCard(base, "GpsInitializing", {}).object();
  RectOf(waiting).Place({.5f, 0}, {0, 308}, {360, 44});
  Text& words = Theme::AddText(waiting, "Text", "", Theme::kSmallSize);
  words.rect().Fill();
  words.object().Add<UI::Localize>("TITLE_WAIT_FOR_POSITION");
  screen.m_GpsInitializing = waiting;

  Object& card = Theme::AddCard(base, "Menu", {}).object();
  RectOf(card).Place({.5f, 0}, {0, 86}, {516, 156});
  Object& row = Object::Create("Buttons", &card);
  RectOf(row).Place({.5f, 1}, {0, -58}, {516, 116});
  AddSmall(row, "TITLE_TAKE_OVER", Icon::Person, 0, [&screen] { screen.OnClickTakeoverAccount(); });
  AddSmall(row, "TITLE_NEWS", Icon::Info, 1, HelpDesk::ShowNews);
  AddSmall(row, "TITLE_INQUIRY", Icon::Mail, 2, [] { HelpDesk::ShowInquiry(HelpDesk::InquiryFrom::Title); });
  AddSmall(row, "TITLE_CLEAR_CACHE", Icon::Again, 3, [&screen] { screen.OnClickClearDataCache(); });

  Text& version = Theme::AddText(card, "TextVersion", "", 16, Theme::kInkSoft);
  version.rect().Place({.5f, 0}, {0, 22}, {400, 28});
  screen.m_TextVersion = version;
  Button& details = Theme::AddIconButton(base, "ButtonQADetail", Icon::Settings, 44);
  RectOf(details.object()).Place({1, 0}, {-36, 28}, glm::vec2(44));
  details.onClick.AddFixed([&screen] { screen.OnClickQADetail(); });
  screen.m_ButtonQADetail = details;
}

// A box to tick, and the text that it is about.
Toggle& AddAgreement(Object& card, const char* textId, HelpDesk::Placement article, float height) {
  Image& row = Theme::AddArea(card, textId, {440, 68});
  row.rect().Place({.5f, 1}, {0, -height}, {440, 68});
  Toggle& toggle = Theme::AddToggle(row.object(), "Toggle");
  RectOf(toggle.object()).Place({0, .5f}, {38, 0}, glm::vec2(44));
  Text& words =
      Theme::AddText(row.object(), "Text", "", Theme::kTextSize, Theme::kInk, TextAnchor::MiddleLeft);
  words.rect().Fill(76, 0, 76, 0);
  words.object().Add<UI::Localize>(textId);
  row.object().Add<PointerTrigger>().Add(PointerTrigger::Click,
                                         [&toggle](const PointerEvent&) { toggle.Set(!toggle.isOn()); });
  Button& read = Theme::AddIconButton(row.object(), "ButtonRead", Icon::Next, 48);
  RectOf(read.object()).Place({1, .5f}, {-38, 0}, glm::vec2(48));
  read.onClick.AddFixed([article] { HelpDesk::ShowByPlacement(article); });
  return toggle;
}

void AddConsent(TitleScreen& screen, Object& room) {
  Object& card = Theme::AddCard(room, "Consent", {}).object();
  RectOf(card).SetPivot({.5f, 0});
  RectOf(card).Place({.5f, 0}, {0, 40}, {500, 344});
  Text& title = Theme::AddTitle(card, "TextTitle", "");
  title.rect().Place({.5f, 1}, {0, -44}, {460, 44});
  title.object().Add<UI::Localize>("TITLE_CONSENT");
  screen.m_ToggleTermsOfService = AddAgreement(card, "OPTION_TERMS", HelpDesk::Placement::Terms, 118);
  screen.m_TogglePrivacyPolicy =
      AddAgreement(card, "OPTION_PRIVACY", HelpDesk::Placement::PrivacyPolicy, 196);
  const auto confirm = AddWide(card, "ButtonConfirmation", "TITLE_AGREE", ButtonStyle::Primary, 58);
  confirm.button.onClick.AddFixed([&screen] { screen.OnClickConfirmation(); });
  screen.m_ButtonConfirmation = confirm.button;
  card.SetActive(false);
  screen.m_ConsentBase = card;
}

}  // namespace

void AddTitleScreen() {
  AddScreen<TitleScreen>({.name = "Title", .showsField = true, .followsPlayer = false}, {.paper = false},
                         [](TitleScreen& screen, Object& room) {
                           AddName(room);
                           AddStart(screen, room);
                           AddConsent(screen, room);
                         });
}

}  // namespace App::Sequence::Title
