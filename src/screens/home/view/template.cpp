#include "engine/canvas/layout_group.h"
#include "screens/home/view/home_view.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/game_function.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/tweens/tween_window.h"
#include "ui/tweens/tweens.h"
#include "ui/widgets/sound_setting.h"

namespace App::Sequence::Home {

using namespace engine;
namespace Theme = UI::Theme;
using Guard = HomeView::Guard;
using Events = HomeView::Events;
using Work::PlayerWork;

namespace {

constexpr Colour kGlass = Theme::Rgb(0xFFFDF8, .92f);  // paper that lets the map shine through
constexpr float kEdge = 12, kBottom = 100;             // from the edges, and above the main menu

// One of those that slide in and out.
Object& AddGroup(HomeView& view, MenuGroup group, const char* name) {
  Object& object = Object::Create(name, &view.object());
  RectOf(object);
  view.m_Groups->m_Tweeners[static_cast<int>(group)] = UI::AddFade(object);
  object.Add<UI::TweenerSetActive>();
  object.SetActive(false);
  return object;
}

void Bind(HomeView& view, Button& button, std::function<void()> Events::*event,
          Guard guard = Guard::Tutorial) {
  button.onClick.AddFixed([&view, event, guard] { view.Raise(guard, event); });
  button.object().Add<UI::ButtonClickSound>();
}

Text& AddWords(Object& parent, const char* textId, float size = Theme::kTextSize,
               const Colour& colour = Theme::kInk) {
  Text& text = Theme::AddText(parent, textId, "", size, colour);
  text.object().Add<UI::Localize>(textId);
  return text;
}

// ---- Above

void AddStatus(HomeView& view) {
  constexpr float kHeight = 60, kWidth = 436;
  Object& group = AddGroup(view, MenuGroup::PlayerRank, "PlayerRank");
  RectOf(group).SetPivot({0, 1});
  RectOf(group).Place({0, 1}, {kEdge, -kEdge}, {kWidth, kHeight});
  Theme::AddShadow(group, kHeight / 2, .2f, 3);
  Theme::AddArea(group, "Paper", {}, kGlass, kHeight / 2).rect().Fill();

  Object& rank = Object::Create("Rank", &group);
  RectOf(rank).Place({0, .5f}, {140, 0}, {250, kHeight});
  auto& gauge = rank.Add<RankGauge>();
  Theme::AddIcon(rank, Theme::Icon::Star, Theme::kAccent).rect().Place({0, .5f}, {22, 0}, glm::vec2(34));
  Text& number = Theme::AddText(rank, "TextRank", "", 26, Theme::kInk, TextAnchor::MiddleLeft);
  number.rect().Place({0, .5f}, {70, 0}, {52, 40});
  Theme::Embolden(number);
  Slider& bar = Theme::AddProgressBar(rank, "SliderRankExp", 140, Theme::kAccent);
  RectOf(bar.object()).Place({1, .5f}, {-76, 0}, {140, 14});
  gauge.m_TextRank = number;
  gauge.m_SliderRankExp = bar;
  view.m_Status = gauge;

  const Theme::Counter stones = Theme::AddCounter(group, Theme::Icon::Stone);
  stones.rect.Place({1, .5f}, {-82, 0}, {130, 48});
  view.m_TextWalkStone = stones.number.object().Add<UI::RunningNumber>();
}

void AddPresentBox(HomeView& view) {
  Object& group = AddGroup(view, MenuGroup::PresentBox, "PresentBox");
  RectOf(group).Place({1, 1}, {-kEdge - 30, -kEdge - 30}, glm::vec2(60));
  Button& button = Theme::AddIconButton(group, "ButtonPresentBox", Theme::Icon::Mail);
  button.onClick.AddFixed(
      [&view] { view.Raise(Guard::Tutorial, &Events::onClickScreen, std::string("MyMessageBox")); });
  button.object().Add<UI::ButtonClickSound>();
  view.m_PresentBoxBadge = Theme::AddBadge(button.object());
}

// Below the status, across the screen.
Object& AddHeader(HomeView& view, MenuGroup group, const char* name, float height) {
  Object& object = AddGroup(view, group, name);
  RectOf(object).SetPivot({.5f, 1});
  RectOf(object).Place({.5f, 1}, {0, -kEdge - 72}, {516, height});
  return object;
}

void AddRemoteMode(HomeView& view) {
  Object& group = AddHeader(view, MenuGroup::RemoteMode, "RemoteMode", 56);
  Theme::AddArea(group, "Paper", {}, Theme::kPrimary, 28).rect().Fill();
  Text& words = AddWords(group, "HOME_REMOTE_MODE", Theme::kSmallSize, Theme::kOnColour);
  words.rect().Fill(Theme::kGap, 0, 60, 0);
  Button& help = Theme::AddIconButton(group, "ButtonHelp", Theme::Icon::Help, 44);
  RectOf(help.object()).Place({1, .5f}, {-28, 0}, glm::vec2(44));
  Bind(view, help, &Events::onClickRemoteModeHelp, Guard::Input);
}

void AddTutorialMessage(HomeView& view) {
  constexpr float kHeight = 104;
  Object& group = AddHeader(view, MenuGroup::TutorialMessage, "TutorialMessage", kHeight);
  RectOf(group).SetAnchoredPosition(glm::vec2(0, -kEdge - 136));
  auto& bar = group.Add<TutorialBar>();
  Object& card = Theme::AddCard(group, "Card", {}).object();
  RectOf(card).Fill();
  bar.m_TextMessage = Theme::AddText(card, "TextMessage", "", Theme::kSmallSize);
  bar.m_TextMessage->rect().Fill(Theme::kGap, 0, Theme::kGap + 64, 0);
  Button& skip = Theme::AddIconButton(card, "ButtonSkip", Theme::Icon::Close, 52);
  RectOf(skip.object()).Place({1, .5f}, {-40, 0}, glm::vec2(52));
  skip.onClick.AddFixed([&bar] { bar.OnClickSkip(); });
  bar.m_RemoteSkipButton = skip.object();
  bar.m_Base = card;
  card.SetActive(false);
  view.m_TutorialMessage = bar;
}

// ---- On both sides

struct FeatureLook {
  MenuGroup group;
  const char* name;
  Theme::Icon icon;
  bool (PlayerWork::*isOpen)() const;
};

// A round button in its group, which grows from below upwards on the left.
Button& AddFeature(HomeView& view, const FeatureLook& look, int place) {
  constexpr float kSize = 60, kStep = 84;
  Object& group = AddGroup(view, look.group, look.name);
  RectOf(group).Place({0, 0}, {kEdge + kSize / 2, kBottom + kSize / 2 + 16 + place * kStep},
                      glm::vec2(kSize));
  Button& button = Theme::AddIconButton(group, look.name, look.icon, kSize);
  view.m_Features.push_back({button.object(), [isOpen = look.isOpen] {
                               return (Work::GameWork::instance()->playerWork()->*isOpen)();
                             }});
  return button;
}

Countdown& AddCountdown(Object& button, const Countdown::Words& words, bool runsOut) {
  constexpr float kRing = 60;
  Image& ring =
      Theme::AddShape(button, "Ring", glm::vec2(kRing), Theme::RoundedLine(kRing / 2, 5), Theme::kPrimary);
  ring.SetType(Image::Type::Filled);
  ring.SetFillWay(Image::FillWay::Radial);
  ring.SetTakesHits(false);
  Text& time = Theme::AddText(button, "TextTime", "", 15, Theme::kInk);
  time.rect().Place({.5f, 0}, {0, -10}, {90, 20});
  auto& countdown = button.Add<Countdown>();
  countdown.m_ImageTime = ring;
  countdown.m_TextTime = time;
  countdown.m_Words = words;
  countdown.m_RunsOut = runsOut;
  return countdown;
}

// The sign that something is switched on.
Image& AddOnMark(Object& button) {
  Image& mark = Theme::AddArea(button, "On", glm::vec2(22), Theme::kPrimary, 11);
  mark.rect().Place({1, 1}, {-8, -8}, glm::vec2(22));
  mark.SetTakesHits(false);
  Theme::AddIcon(mark.object(), Theme::Icon::Check, Theme::kOnColour, 16);
  return mark;
}

void AddFeatures(HomeView& view) {
  using Icon = Theme::Icon;
  int place = 0;
  const auto add = [&](const FeatureLook& look) -> Button& { return AddFeature(view, look, place++); };
  Button& paint = add({MenuGroup::RangePaint, "RangePaint", Icon::Brush, &PlayerWork::rangePaintEnabled});
  view.m_RangePaint = AddCountdown(
      paint.object(), {.hour = "WOW_WAIT_HOUR", .minute = "WOW_WAIT_MINUTE", .second = "WOW_WAIT_SECOND"},
      false);
  paint.onClick.AddFixed(
      [&view] { view.Raise(Guard::Tutorial, &Events::onClickRangePaint, !view.m_RangePaint->isRunning()); });
  Button& circle =
      add({MenuGroup::CircleExpansion, "CircleExpansion", Icon::Here, &PlayerWork::circleExpansionEnabled});
  view.m_CircleExpansion = AddCountdown(
      circle.object(),
      {.minute = "CIRCLE_EXPANSION_REMAINING_MINUTE", .second = "CIRCLE_EXPANSION_REMAINING_SECOND"}, true);
  circle.onClick.AddFixed([&view] {
    if (!view.m_CircleExpansion->isRunning()) view.Raise(Guard::Tutorial, &Events::onClickCircleExpansion);
  });
  Bind(view, add({MenuGroup::Note, "Note", Icon::Pen, &PlayerWork::noteEnabled}), &Events::onClickNote);
  Button& flag = add({MenuGroup::Flag, "Flag", Icon::Place, &PlayerWork::convenientFunctionEnabled});
  Bind(view, flag, &Events::onClickFlag);
  view.m_FlagOn = AddOnMark(flag.object());
  Button& background =
      add({MenuGroup::Background, "Background", Icon::Walk, &PlayerWork::convenientFunctionEnabled});
  Bind(view, background, &Events::onClickBackground);
  view.m_BackgroundOn = AddOnMark(background.object());
}

void AddMapMenu(HomeView& view) {
  Object& group = AddGroup(view, MenuGroup::MapMenu, "MapMenu");
  MapAids& aids = AddMapAids(view.object(), group);
  RectOf(group).SetPivot({1, 0});
  RectOf(group).Place({1, 0}, {-kEdge, kBottom}, RectOf(group).size());
  Bind(view, *aids.m_ButtonCompass, &Events::onClickCompass, Guard::Input);
  aids.m_ResetCamera->onClick.AddFixed([&view, &aids] {
    aids.HideZoomLevel();
    view.Raise(Guard::Input, &Events::onClickCameraReset);
  });
  aids.m_ButtonPlus->onClick.AddFixed([&view] { view.Raise(Guard::Input, &Events::onClickZoomLevel, true); });
  aids.m_ButtonMinus->onClick.AddFixed(
      [&view] { view.Raise(Guard::Input, &Events::onClickZoomLevel, false); });
  view.m_MapAids = aids;
}

// ---- Below

void AddWalkingPoints(HomeView& view) {
  Object& group = AddGroup(view, MenuGroup::WalkingPoints, "WalkingPoints");
  RectOf(group).SetPivot({.5f, 0});
  RectOf(group).Place({.5f, 0}, {0, kBottom}, {330, 150});
  UI::WalkingPointWindow& points = UI::AddWalkingPointWindow(group);
  view.m_WalkingPoints = points;
  view.m_Features.push_back(
      {points.object(), [] { return Work::GameWork::instance()->playerWork()->remoteEnabled(); }});
  Object& paint = Object::Create("AutoPaint", &group);
  RectOf(paint).Place({.5f, 1}, {0, 26}, {260, 40});
  Theme::AddArea(paint, "Paper", {}, kGlass, 20).rect().Fill();
  Countdown& countdown = AddCountdown(
      paint, {.minute = "AUTO_PAINT_REMAINING_MINUTE", .second = "AUTO_PAINT_REMAINING_SECOND"}, true);
  countdown.m_ImageTime->object().SetActive(false);
  countdown.m_TextTime->rect().Fill();
  view.m_AutoPaint = countdown;
}

void AddStampRally(HomeView& view) {
  Object& group = AddGroup(view, MenuGroup::StampRally, "StampRally");
  RectOf(group).SetPivot({.5f, 0});
  RectOf(group).Place({.5f, 0}, {0, kEdge}, {516, 76});
  Object& card = Theme::AddCard(group, "Card", {}).object();
  RectOf(card).Fill();
  Text& words = Theme::AddText(card, "TextFooter", "", Theme::kSmallSize);
  words.rect().Fill(Theme::kGap, 0, 150, 0);
  view.m_FooterText = words;
  const auto back = Theme::AddButton(card, "ButtonReturn", "");
  back.rect.Place({1, .5f}, {-72, 0}, {128, 56});
  back.label.object().Add<UI::Localize>("SYSTEM_BUTTON_BACK");
  Bind(view, back.button, &Events::onClickNormalModeReturn);
}

}  // namespace

void AddNoteMenu(HomeView& view, Object& group);

HomeView& AddHomeView(Object& room) {
  Object& object = Object::Create("Home", &room);
  RectOf(object).Fill();
  auto& view = object.Add<HomeView>();
  view.m_Groups = object.Add<MenuGroups>();
  AddPaintGuideArrow(object);
  AddStatus(view);
  AddPresentBox(view);
  AddRemoteMode(view);
  AddTutorialMessage(view);
  AddFeatures(view);
  AddMapMenu(view);
  AddWalkingPoints(view);
  AddStampRally(view);
  view.m_MainMenu = AddMainMenu(AddGroup(view, MenuGroup::RootMenu, "RootMenu"));
  AddNoteMenu(view, AddGroup(view, MenuGroup::NoteMenu, "NoteMenu"));
  Object& blocker = Object::Create("ForegroundAllMenu", &object);
  RectOf(blocker).Fill();
  blocker.Add<GraphicCast>();
  blocker.SetActive(false);
  view.m_ForegroundAllMenu = blocker;
  return view;
}

}  // namespace App::Sequence::Home
