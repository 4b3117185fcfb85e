#include "app/boot/location_question.h"
#include "app/help_desk/help_desk.h"
#include "engine/canvas/pointer.h"
#include "engine/scene/maths.h"
#include "framework/objects/call.h"
#include "save/settings.h"
#include "screens/kit/screen_template.h"
#include "screens/title/street_lens.h"
#include "screens/title/title_screen.h"
#include "state/game/game.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/answers.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;
using theme::ButtonStyle;
using theme::Icon;

namespace {

constexpr float kStartWidth = 488, kWideButton = 440;

Text& AddCaption(Object& parent, const char* textId, float size) {
  Text& caption = theme::AddText(parent, textId, "", size);
  caption.object().Add<ui::Localize>(textId);
  return caption;
}

void AddLens(TitleScreen& screen, Object& room) {
  constexpr float kRing = 6;
  Image& ring = theme::AddShape(room, "Lens", {}, theme::Rounded(130), theme::kPaper);
  ring.SetTakesHits(false);
  Object& base = ring.object();
  StreetLens& lens = Object::Create("Street", &base).Add<StreetLens>();
  lens.SetTakesHits(false);
  lens.rect().Fill(kRing, kRing, kRing, kRing);
  screen.m_Lens = lens;
  base.SetActive(false);
}

theme::LabelledButton AddWide(Object& parent, const char* name, const char* textId, float height) {
  const auto button = theme::AddButton(parent, name, "", ButtonStyle::Primary);
  button.rect.Place({.5f, 0}, {0, height}, {kWideButton, theme::kButtonHeight});
  button.label.object().Add<ui::Localize>(textId);
  button.button.object().Add<ui::ButtonClickSound>();
  return button;
}

void AddSmall(Object& base, const char* textId, Icon icon, int place, std::function<void()> onClick) {
  constexpr float kStep = kStartWidth / 4;
  Object& item = Object::Create(textId, &base);
  RectOf(item).Place({.5f, 0}, {(place - 1.5f) * kStep, 86}, {kStep, 92});
  Button& button = theme::AddIconButton(item, "Button", icon, 56);
  RectOf(button.object()).SetAnchoredPosition(glm::vec2(0, 16));
  button.onClick.AddFixed(std::move(onClick));
  button.object().Add<ui::ButtonClickSound>();
  AddCaption(item, textId, 16).rect().Place({.5f, 0}, {0, 12}, {kStep, 24});
}

void AddStart(TitleScreen& screen, Object& room) {
  Object& base = Object::Create("Start", &room);
  RectOf(base).SetSizeDelta({kStartWidth, 232});
  screen.m_StartBase = base;
  const auto start = AddWide(base, "ButtonStart", "TITLE_START", 192);
  start.button.onClick.AddFixed([&screen] { screen.OnClickStart(); });
  start.button.object().Add<ui::Answers>();
  screen.m_ButtonStart = start.button;
  Text& waiting = AddCaption(base, "TITLE_WAIT_FOR_POSITION", theme::kSmallSize);
  waiting.rect().Place({.5f, 0}, {0, 248}, {kStartWidth, 32});
  screen.m_GpsInitializing = waiting.object();

  AddSmall(base, "TITLE_TAKE_OVER", Icon::Person, 0, [&screen] { screen.OnClickTakeoverAccount(); });
  const app::HelpDesk desk(screen.game);
  AddSmall(base, "TITLE_NEWS", Icon::Info, 1, [desk] { desk.ShowNews(); });
  AddSmall(base, "TITLE_INQUIRY", Icon::Mail, 2,
           [desk] { desk.ShowInquiry(app::HelpDesk::InquiryFrom::Title); });
  AddSmall(base, "TITLE_CLEAR_CACHE", Icon::Again, 3, [&screen] { screen.OnClickClearDataCache(); });

  Text& version = theme::AddText(base, "TextVersion", "", 16);
  version.rect().Place({.5f, 0}, {0, 18}, {kStartWidth, 28});
  screen.m_TextVersion = version;
  Button& details = theme::AddIconButton(base, "ButtonQADetail", Icon::Settings, 36);
  RectOf(details.object()).Place({1, 0}, {-22, 20}, glm::vec2(36));
  details.onClick.AddFixed([&screen] { screen.OnClickQADetail(); });
  screen.m_ButtonQADetail = details;
}

// Adds a box to tick, and a button that opens the text to agree to.
Toggle& AddAgreement(Object& card, const char* textId, std::function<void()> onRead, float height) {
  Image& row = theme::AddArea(card, textId, {440, 68});
  row.rect().Place({.5f, 1}, {0, -height}, {440, 68});
  Toggle& toggle = theme::AddToggle(row.object(), "Toggle");
  RectOf(toggle.object()).Place({0, .5f}, {38, 0}, glm::vec2(44));
  toggle.object().Add<ui::ToggleValueChangedSound>();
  Text& words =
      theme::AddText(row.object(), "Text", "", theme::kTextSize, theme::kInk, TextAnchor::MiddleLeft);
  words.rect().Fill(76, 0, 76, 0);
  words.object().Add<ui::Localize>(textId);
  row.object().Add<PointerTrigger>().Add(PointerTrigger::Click,
                                         [&toggle](const PointerEvent&) { toggle.Set(!toggle.isOn()); });
  Button& read = theme::AddIconButton(row.object(), "ButtonRead", Icon::Next, 48);
  RectOf(read.object()).Place({1, .5f}, {-38, 0}, glm::vec2(48));
  read.onClick.AddFixed(std::move(onRead));
  read.object().Add<ui::ButtonClickSound>();
  return toggle;
}

void AddConsent(TitleScreen& screen, Object& room) {
  Object& card = theme::AddCard(room, "Consent", {}).object();
  RectOf(card).SetSizeDelta({500, 344});
  Text& title = theme::AddTitle(card, "TextTitle", "");
  title.rect().Place({.5f, 1}, {0, -44}, {460, 44});
  title.object().Add<ui::Localize>("TITLE_CONSENT");
  const auto read = [&screen](app::HelpDesk::Placement article) {
    return [&screen, article] {
      app::HelpDesk(screen.game).ShowByPlacement(article);
      screen.Run(framework::CallAfterSeconds(
          .3f, [] { ui::SoundSetting::PlaySound(ui::SoundSetting::Type::Info); }));
    };
  };
  screen.m_ToggleTermsOfService =
      AddAgreement(card, "OPTION_TERMS", read(app::HelpDesk::Placement::Terms), 118);
  screen.m_TogglePrivacyPolicy =
      AddAgreement(card, "OPTION_PRIVACY", read(app::HelpDesk::Placement::PrivacyPolicy), 196);
  const auto confirm = AddWide(card, "ButtonConfirmation", "TITLE_AGREE", 58);
  confirm.button.onClick.AddFixed([&screen] { screen.OnClickConfirmation(); });
  screen.m_ButtonConfirmation = confirm.button;
  card.Add<Decision>();
  card.SetActive(false);
  screen.m_ConsentBase = card;
}

}  // namespace

void AddTitleScreen(state::Game& game, const field::Map& map) {
  AddScreen<TitleScreen>(game, map, {.name = Title::kName, .showsField = true, .followsPlayer = false},
                         {.paper = false}, [](TitleScreen& screen, Object& room) {
                           screen.object().Add<app::LocationQuestion>();
                           AddLens(screen, room);
                           AddStart(screen, room);
                           AddConsent(screen, room);
                         });
}

}  // namespace screens
