#include "field/loading/zoom_level_observer.h"
#include "field/world/map.h"
#include "screens/destinations/inbox.h"
#include "screens/home/view/control_places.h"
#include "screens/home/view/remote_prices.h"
#include "screens/home/view/view_parts.h"
#include "state/game/game.h"
#include "state/game/player_work.h"
#include "state/game/session/game_function.h"
#include "ui/gestures/repeat_trigger.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/tweens/tween_window.h"
#include "ui/tweens/tweens.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;
using Events = HomeView::Events;

Object& AddGroup(HomeView& view, MenuGroup group, const char* name) {
  Object& object = Object::Create(name, &view.object());
  RectOf(object);
  view.m_Groups->m_Tweeners[static_cast<int>(group)] = ui::AddFade(object);
  object.Add<ui::TweenerSetActive>();
  object.SetActive(false);
  return object;
}

void Bind(HomeView& view, Button& button, std::function<void()> Events::* event) {
  button.onClick.AddFixed([&view, event] { view.Raise(event); });
  button.object().Add<ui::ButtonClickSound>();
}

namespace {

// ---- The status in the upper left

void AddStatus(HomeView& view) {
  constexpr float kHeight = 60;
  Object& group = AddGroup(view, MenuGroup::PlayerRank, "PlayerRank");
  RectOf(group).SetPivot({0, 1});
  RectOf(group).Place({0, 1}, {kEdge, -kEdge}, {kRow, kHeight});
  theme::AddShadow(group, kHeight / 2, .2f, 3);
  theme::AddArea(group, "Paper", {}, theme::kGlass, kHeight / 2).rect().Fill();

  Object& rank = Object::Create("Rank", &group);
  RectOf(rank).Place({0, .5f}, {134, 0}, {268, kHeight});
  auto& gauge = rank.Add<RankGauge>();
  Image& star = theme::AddIcon(rank, theme::Icon::Star, theme::kAccent);
  star.rect().Place({0, .5f}, {32, 0}, glm::vec2(36));
  Text& number = theme::AddText(rank, "TextRank", "", 28, theme::kInk, TextAnchor::MiddleLeft);
  number.rect().Place({0, .5f}, {84, 0}, {56, 40});
  theme::Embolden(number);
  Slider& bar = theme::AddProgressBar(rank, "SliderRankExp", 150, theme::kAccent);
  RectOf(bar.object()).Place({1, .5f}, {-83, 0}, {150, 16});
  rank.Add<GraphicCast>();
  Bind(view, theme::AddButtonWith(rank, {&star, &number}), &Events::onClickRank);
  gauge.m_TextRank = number;
  gauge.m_SliderRankExp = bar;
  view.m_Status = gauge;

  const theme::Counter stones = theme::AddCounter(group, theme::Icon::Stone, theme::kStone);
  stones.rect.Place({1, .5f}, {-78, 0}, {132, 48});
  view.m_TextWalkStone = stones.number.object().Add<ui::RunningNumber>();
}

void AddWalkingPoints(HomeView& view) {
  constexpr float kDown = 78;
  Object& group = AddGroup(view, MenuGroup::WalkingPoints, "WalkingPoints");
  RectOf(group).Fill();
  Object& points = Object::Create("Points", &group);
  RectOf(points).Fill();
  ui::WalkingPointWindow& window = ui::AddWalkingPointWindow(points);
  Rect& strip = RectOf(window.object());
  strip.SetPivot({0, 1});
  strip.Place({0, 1}, {kEdge, -kDown}, strip.size());
  for (Button* button : {window.m_RemoteModeOff.get(), window.m_RemoteModeOn.get()}) {
    RectOf(button->object()).Place({.5f, 0}, {0, kBottom + 32}, {240, 60});
  }
  view.m_WalkingPoints = window;
  view.m_Features.push_back({points, &state::PlayerWork::remoteEnabled});
  AddAutoPaint(view, group);
}

void AddPresentBox(HomeView& view) {
  Object& group = AddGroup(view, MenuGroup::PresentBox, "PresentBox");
  RectOf(group).Place({1, 1}, {-kColumn, -kEdge - kRound / 2}, glm::vec2(kRound));
  Button& button = theme::AddIconButton(group, "ButtonPresentBox", theme::Icon::Mail, kRound);
  button.onClick.AddFixed([&view] {
    const char* box = opensMyMessages ? MyMessageBox::kName : PresentBox::kName;
    view.Raise(&Events::onClickScreen, std::string(box));
  });
  button.object().Add<ui::ButtonClickSound>();
  view.m_PresentBoxBadge = theme::AddBadge(button.object());
  view.m_Features.push_back({button.object(), [&game = view.game.work](const state::PlayerWork&) {
                               return game.functions().IsActive(state::GameFunction::Type::PresentBox);
                             }});
}

// ---- Instructions below the status

// Changes the hint while the map is too far away for painting.
class RemoteHint : public Component {
 public:
  explicit RemoteHint(const field::Map& map) : map_(map) {}

  void OnUpdate() override {
    using field::ZoomLevelObserver;
    const bool showsBlocks =
        !map_.levels || map_.levels->visualLevel() <= ZoomLevelObserver::VisualLevel::BlocksObject2d;
    if (std::exchange(showsBlocks_, showsBlocks) != showsBlocks)
      object().Get<ui::Localize>()->SetId(showsBlocks ? "HOME_REMOTE_MODE" : "HOME_REMOTE_MODE_AFAR");
  }

 private:
  const field::Map& map_;
  bool showsBlocks_ = true;
};

void AddRemoteMode(HomeView& view) {
  constexpr float kHeight = 48, kDown = 134;
  Object& group = AddGroup(view, MenuGroup::RemoteMode, "RemoteMode");
  RectOf(group).SetPivot({0, 1});
  RectOf(group).Place({0, 1}, {kEdge, -kDown}, {kRow, kHeight});
  theme::AddArea(group, "Paper", {}, theme::kPrimary, kHeight / 2).rect().Fill();
  Text& words = theme::AddText(group, "Text", "", theme::kSmallSize, theme::kOnColour);
  words.rect().Fill(theme::kGap, 0, kHeight, 0);
  words.object().Add<ui::Localize>("HOME_REMOTE_MODE");
  words.object().Add<RemoteHint>(view.map);
  Button& help = theme::AddIconButton(group, "ButtonHelp", theme::Icon::Help, kHeight - 8);
  RectOf(help.object()).Place({1, .5f}, {-kHeight / 2, 0}, glm::vec2(kHeight - 8));
  Bind(view, help, &Events::onClickRemoteModeHelp);
}

void AddTutorialMessage(HomeView& view) {
  Object& group = AddGroup(view, MenuGroup::TutorialMessage, "TutorialMessage");
  auto& bar = group.Add<TutorialBar>(view.map, view.game.work);
  Object& card = theme::AddCard(group, "Card", {}).object();
  RectOf(card).Fill();
  bar.m_TextMessage = theme::AddText(card, "TextMessage", "", theme::kSmallSize);
  const auto skip = theme::AddButton(card, "ButtonSkip", "", theme::ButtonStyle::Secondary);
  skip.rect.Place({1, .5f}, {-74, 0}, {132, 56});
  skip.label.object().Add<ui::Localize>("TUTORIAL_SKIP");
  skip.button.onClick.AddFixed([&bar] { bar.OnClickSkip(); });
  bar.m_RemoteSkipButton = skip.button.object();
  bar.m_Base = card;
  card.SetActive(false);
  view.m_TutorialMessage = bar;
}

// ---- The buttons near the thumb

// Makes a zoom button work while it is pressed: a short press goes to the next level, a long one continues.
// Its onClick is only raised by keys.
void AddZoom(HomeView& view, Button& button, bool closer) {
  button.onClick.AddFixed([&view, closer] { view.Raise(&Events::onClickZoomLevel, closer); });
  auto& held = button.object().Add<ui::RepeatTrigger>();
  held.m_FiresOnTap = false;
  held.m_Delay = held.m_Interval = 0;
  held.onRepeatEvent.AddFixed([&view, &button, closer](Object&) {
    if (button.isUsable()) view.RaiseAtOnce(&Events::onHoldZoom, closer);
  });
}

void AddMapMenu(HomeView& view) {
  Object& group = AddGroup(view, MenuGroup::MapMenu, "MapMenu");
  MapAids& aids = AddMapAids(view.object(), group);
  RectOf(group).SetPivot({.5f, 0});
  RectOf(group).Place({1, 0}, {-kColumn, kBottom}, RectOf(group).size());
  Bind(view, *aids.m_ButtonCompass, &Events::onClickCompass);
  Bind(view, *aids.m_ButtonGyro, &Events::onClickGyro);
  aids.m_ResetCamera->onClick.AddFixed([&view, &aids] {
    aids.HideZoomLevel();
    view.Raise(&Events::onClickCameraReset);
  });
  aids.m_ResetCamera->object().Add<ui::ButtonClickSound>();
  AddZoom(view, *aids.m_ButtonPlus, true);
  AddZoom(view, *aids.m_ButtonMinus, false);
  view.m_MapAids = aids;
}

void AddStampRally(HomeView& view) {
  Object& group = AddGroup(view, MenuGroup::StampRally, "StampRally");
  RectOf(group).SetPivot({.5f, 0});
  RectOf(group).Place({.5f, 0}, {0, kEdge}, {kWideRow, 76});
  Object& card = theme::AddCard(group, "Card", {}).object();
  RectOf(card).Fill();
  Text& words = theme::AddText(card, "TextFooter", "", theme::kSmallSize);
  words.rect().Fill(theme::kGap, 0, 150, 0);
  view.m_FooterText = words;
  const auto back = theme::AddButton(card, "ButtonReturn", "");
  back.rect.Place({1, .5f}, {-74, 0}, {132, 56});
  back.label.object().Add<ui::Localize>("SYSTEM_BUTTON_BACK");
  Bind(view, back.button, &Events::onClickNormalModeReturn);
}

}  // namespace

HomeView& AddHomeView(Object& room, state::Game& game, const field::Map& map) {
  Object& object = Object::Create("Home", &room);
  RectOf(object).Fill();
  auto& view = object.Add<HomeView>(game, map);
  view.m_Groups = object.Add<MenuGroups>(view.game.work);
  object.Add<ControlPlaces>(map);
  view.m_RemotePrices = AddRemotePrices(object, map, game.work);
  AddPaintGuide(object, map);
  AddStatus(view);
  AddPresentBox(view);
  AddWalkingPoints(view);
  AddRemoteMode(view);
  AddFeatures(view);
  AddMapMenu(view);
  AddStampRally(view);
  AddTutorialMessage(view);
  view.m_MainMenu = AddMainMenu(AddGroup(view, MenuGroup::RootMenu, "RootMenu"), game.work);
  AddNoteMenu(view, AddGroup(view, MenuGroup::NoteMenu, "NoteMenu"));
  Object& blocker = Object::Create("ForegroundAllMenu", &object);
  RectOf(blocker).Fill();
  blocker.Add<GraphicCast>();
  blocker.SetActive(false);
  view.m_ForegroundAllMenu = blocker;
  return view;
}

}  // namespace screens
