#include "screens/home/view/home_view.h"

#include "engine/canvas/slider.h"
#include "field/entities/works/note_work.h"
#include "field/labels/taken_places.h"
#include "field/world/map.h"
#include "framework/clock/time_manager.h"
#include "screens/home/view/control_places.h"
#include "state/game/player_work.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/game_function.h"
#include "tests/ui/field_dialogs/field_world.h"
#include "ui/logs/acquisition_log_manager.h"
#include "ui/logs/information_log_manager.h"
#include "ui/logs/ui_initializer.h"
#include "ui/productions/production.h"
#include "ui/productions/templates.h"

namespace screens {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::UnorderedElementsAreArray;
using Names = std::vector<std::string>;

constexpr float kNear = 15.1f, kFar = 15;            // zoom levels of the map
constexpr int kBeginner = 0, kEverything = 100'000;  // experience for no or all functions

class HomeViewTest : public ui::DialogWorld {
 protected:
  HomeViewTest() { clock.SetUnixTimeMillisecond(kNow * 1000); }

  state::GameWork& game() { return state.work; }

  HomeView& Begin(int rankExp, FieldMode mode = FieldMode::Normal, bool isMenuOpen = true,
                  float level = kNear) {
    network::records::Player player;
    player.rankExp = std::to_string(rankExp);
    player.maxBlockArea = player.totalBlockArea = player.totalMoveDistance = "0";
    player.skinId = 12100010;
    player.qmp.emplace().updated = kNow;  // no walking points left
    player.wow.emplace();
    player.noteRemain.emplace();
    player.harvest.emplace();
    game().ReflectPlayer(player);
    engine::Instantiate("room", ui::UIRoot::FindRoot("Root Main"), [&](engine::Object& room) {
      engine::RectOf(room).Fill();
      view = AddHomeView(room, state, map);
    });
    view->SetUp(Events());
    view->SetMapLevel(level);
    view->Open(mode, isMenuOpen);
    Frames(30);
    return *view;
  }

  HomeView::Events Events() {
    return {.onClickScreen = [this](const std::string& name) { calls.push_back(name); },
            .onClickCameraReset = Note("reset"),
            .onClickCompass = Note("compass"),
            .onClickGyro = Note("gyro"),
            .onClickZoomLevel = [this](bool closer) { calls.push_back(closer ? "closer" : "farther"); },
            .onHoldZoom = [this](bool closer) { calls.push_back(closer ? "hold +" : "hold -"); },
            .onClickRank = Note("rank"),
            .onClickWalkingPointCharge = Note("charge"),
            .onClickRemoteModeBegin = Note("remote"),
            .onClickNormalModeReturn = Note("return"),
            .onClickRemoteModeHelp = Note("help"),
            .onClickRangePaint = Note("paint"),
            .onClickCircleExpansion = Note("circle"),
            .onClickFlag = Note("flag"),
            .onClickBackground = Note("background"),
            .onRootMenuChanged = [this](bool) { calls.push_back("menu"); },
            .onClickNote = Note("note"),
            .onClickNoteMenuBack = Note("note back"),
            .onClickNoteMenuClose = Note("note close"),
            .onClickNoteMenuBuy = Note("note buy"),
            .onClickNoteMenuPut = Note("note put"),
            .onClickNoteMenuList = Note("note list"),
            .onClickNoteMenuPutDecide = Note("note decide"),
            .onClickNoteMenuPutCancel = Note("note cancel"),
            .onClickNoteMenuHistoryView = [](const NoteRef&) {},
            .onClickNoteMenuHistoryEdit = [](const NoteRef&) {},
            .onClickNoteMenuDetail = [](const NoteRef&) {}};
  }

  // Presses all visible buttons, and returns what they have called. The menu's own button is last, as it
  // hides others.
  Names PressAll() {
    calls.clear();
    std::vector<engine::Button*> buttons = view->object().GetAllInChildren<engine::Button>();
    std::stable_partition(buttons.begin(), buttons.end(),
                          [](auto* b) { return b->object().name != "ButtonRootMenu"; });
    for (auto* button : buttons) {
      button->Click();
      Frames(1);
    }
    return std::exchange(calls, {});
  }

  // Returns the names of the visible groups.
  Names Groups() const {
    Names names;
    for (const auto& tween : view->m_Groups->m_Tweeners) {
      if (tween->object().activeInHierarchy()) names.push_back(tween->object().name);
    }
    return names;
  }

  static constexpr std::int64_t kNow = 1'700'000'000;
  framework::TimeManager& clock = engine::Object::Create("clock").Add<framework::TimeManager>();
  state::Game& state = ui::AddFieldWorld();
  static inline const field::Map map;  // empty, as the view only needs a reference
  engine::Ref<HomeView> view;
};

// ---- Visible controls

struct Shown {
  FieldMode mode;
  bool isMenuOpen;
  float level;
  Names groups;
};
const Shown kShown[] = {
    {FieldMode::Normal,
     true,
     kNear,
     {"RootMenu", "MapMenu", "TutorialMessage", "PresentBox", "PlayerRank", "WalkingPoints", "Flag",
      "Background", "RangePaint", "CircleExpansion", "Note"}},
    {FieldMode::Normal,
     true,
     kFar,
     {"RootMenu", "MapMenu", "TutorialMessage", "PresentBox", "PlayerRank", "WalkingPoints", "Flag",
      "Background"}},
    {FieldMode::Normal, false, kNear, {"RootMenu", "MapMenu", "TutorialMessage"}},
    {FieldMode::Remote,
     true,
     kNear,
     {"RemoteMode", "MapMenu", "TutorialMessage", "PlayerRank", "WalkingPoints", "Flag", "Background"}},
    {FieldMode::StampRally, true, kNear, {"StampRally", "MapMenu"}},
    {FieldMode::Note, true, kNear, {"NoteMenu", "MapMenu"}},
};

TEST_F(HomeViewTest, EachModeHasItsControlsHoweverItIsReached) {
  Begin(kEverything);
  const auto go = [&](const Shown& to) {
    view->SetMapLevel(to.level);
    view->m_MainMenu->SetOpen(to.isMenuOpen, false);
    view->SetFieldMode(to.mode);
  };
  for (const Shown& from : kShown) {
    for (const Shown& to : kShown) {
      for (const int frames : {0, 3, 30}) {  // 0 and 3: while controls still fade
        go(from);
        Frames(frames);
        go(to);
        Frames(30);
        EXPECT_THAT(Groups(), UnorderedElementsAreArray(to.groups));
        ASSERT_FALSE(view->IsMoving()) << "it would take no touch any more";
      }
    }
  }
}

// The test shows as many notices as can appear together, with the longest texts.
TEST_F(HomeViewTest, NoticesCoverNeitherControlsNorTheArrow) {
  engine::Object::Create("logs").Add<ui::UIInitializer>(game());
  Begin(kEverything);
  view->m_AutoPaint->Set(kNow + 600, 600);
  const auto areaOf = [](const engine::Object& object) {
    const auto corners = engine::FindRect(object)->corners();
    return engine::Area{corners[0], corners[2]};
  };
  for (const glm::ivec2 size : {glm::ivec2(540, 960), {360, 640}, {1280, 1024}, {1280, 720}}) {
    engine::Screen::SetSize(size);
    for (const FieldMode mode : {FieldMode::Normal, FieldMode::Remote}) {
      SCOPED_TRACE(fmt::format("{}x{}, mode {}", size.x, size.y, static_cast<int>(mode)));
      view->SetFieldMode(mode);
      Frames(120);
      const std::string name = "北末広本町通り一丁目";
      for (int i = 1; i < 5; ++i) {
        ui::AcquisitionLogManager::instance()->AddItem(name + name, i, "", 0);
        ui::AcquisitionLogManager::instance()->AddRankExp(i * 1000, name);
        ui::InformationLogManager::instance()->AddPlaceShopItem(110011, i);
        ui::InformationLogManager::instance()->AddBlockPercents(name, name + name, i);
      }
      Frames(60);
      std::vector<engine::Area> taken;
      for (const auto* image : view->object().GetAllInChildren<engine::Image>()) {
        if (image->object().activeInHierarchy()) taken.push_back(areaOf(image->object()));
      }
      const engine::Rect& screen = *engine::FindRect(view->object());
      const float scale = static_cast<float>(size.y) / screen.size().y;
      for (int i = 0; i < 16; ++i) {
        const glm::vec2 way(std::sin(i * .3927f), std::cos(i * .3927f));
        const glm::vec2 at = EdgeOnTheWay(way, GuideRoom(screen.size())) * scale + glm::vec2(size) / 2.f;
        taken.push_back(engine::Area::At(at - kGuideSize * scale / 2, glm::vec2(kGuideSize * scale)));
      }
      int notices = 0;
      for (const auto* notice :
           ui::UIRoot::FindRoot("Root Foreground")->GetAllInChildren<ui::NoticeLogItem>()) {
        if (!notice->object().activeInHierarchy() || notice->isLeaving()) continue;
        const engine::Area plate = areaOf(notice->m_ImagePlate->object());
        ++notices;
        for (const engine::Area& other : taken) {
          const glm::vec2 shared = plate.Cut(other).size();
          EXPECT_FALSE(shared.x > 1 && shared.y > 1)
              << notice->m_TextMessage->text() << " on " << other.min.x << ", " << other.min.y;
        }
      }
      EXPECT_EQ(notices, 6);
    }
  }
}

TEST_F(HomeViewTest, AButtonZoomsInEachFrameInWhichItIsHeld) {
  Begin(kEverything);
  const struct {
    engine::Button& button;
    const char* hold;
  } kCases[] = {{*view->m_MapAids->m_ButtonPlus, "hold +"}, {*view->m_MapAids->m_ButtonMinus, "hold -"}};
  for (const auto& [button, hold] : kCases) {
    const auto corners = engine::RectOf(button.object()).corners();
    const glm::vec2 at = (corners[0] + corners[2]) / 2.f;
    const auto press = [&](int frames) {
      engine::EventSystem::Current().Feed({.position = at, .pressed = true});
      Frames(frames);
      engine::EventSystem::Current().Feed({.position = at});
      Frames(15);
      return std::exchange(calls, {});
    };
    for (const int frames : {1, 30})
      EXPECT_EQ(press(frames), Names(frames, hold)) << "and no click in the end";
    view->SetMapLevel(kFar);
    Frames(1);
    ASSERT_TRUE(view->IsMoving());
    EXPECT_EQ(press(3), Names(3, hold)) << "also while other controls go";
    view->SetMapLevel(kNear);
    Frames(30);
    button.SetInteractable(false);
    EXPECT_THAT(press(30), IsEmpty()) << "it goes no farther";
  }
}

TEST_F(HomeViewTest, TheMarkOfANewNoteGoesWithItsMode) {
  Begin(kEverything, FieldMode::Note);
  view->notes().ShowPutNote();
  EXPECT_TRUE(view->notes().m_PutTargetBase->activeInHierarchy());
  view->SetFieldMode(FieldMode::Remote);  // as a tutorial does
  EXPECT_FALSE(view->notes().m_PutTargetBase->activeInHierarchy());
}

// The view shows the note again whenever the server has answered.
TEST_F(HomeViewTest, ANoteStaysWhereItIsReadUntilAnotherOneOpens) {
  Begin(kEverything, FieldMode::Note);
  engine::Rect& text = view->notes().m_TextDescription->rect();
  const auto show = [&](const char* id) {
    view->notes().ShowDetailNote(std::make_shared<field::NoteWork>(field::NoteWork{.id = id}),
                                 NoteMenuMode::DetailNote);
    return text.anchoredPosition().y;
  };
  show("long");
  text.SetAnchoredPosition({0, 40});
  EXPECT_EQ(show("long"), 40);
  EXPECT_EQ(show("other"), 0);
  text.SetAnchoredPosition({0, 40});
  view->notes().ShowNewNote();
  EXPECT_EQ(show("other"), 0);
}

TEST_F(HomeViewTest, WhatIsDoneOnTheGroundComesAndGoesWithTheZoom) {
  Begin(kEverything);
  for (const bool isNear : {false, true}) {
    view->SetMapLevel(isNear ? kNear : kFar);
    Frames(30);
    EXPECT_THAT(Groups(), UnorderedElementsAreArray(kShown[isNear ? 0 : 1].groups));
  }
}

TEST_F(HomeViewTest, TheRankBringsTheFunctions) {
  Begin(kBeginner);
  EXPECT_THAT(PressAll(),
              UnorderedElementsAreArray({"MyMessageBox", "compass", "gyro", "closer", "farther", "reset",
                                         "OptionSetting", "PlayerStatus", "menu", "rank"}));
  Frames(30);
  view->OnClickRootMenu();
  game().ReflectRankExp(kEverything);
  view->RestoreMenuItems();
  view->SetWalkingPoints(false);
  Frames(30);
  EXPECT_THAT(PressAll(), IsSupersetOf({"note", "paint", "circle", "flag", "background", "remote", "charge",
                                        "Achievement", "StampRally", "WalkStoneShop", "ConvenientFunction"}));
}

TEST_F(HomeViewTest, TheAidsOfTheMapWaitForTheirRank) {
  game().functions().conditionSetting = {
      {state::GameFunction::Type::MapMenu, state::GameFunction::Condition::PlayerRank, 2}};
  Begin(kBeginner, FieldMode::Note);
  EXPECT_THAT(Groups(), ElementsAre("NoteMenu"));
  game().ReflectRankExp(kEverything);
  view->RestoreMenuItems();
  Frames(30);
  EXPECT_THAT(Groups(), UnorderedElementsAreArray({"NoteMenu", "MapMenu"}));
}

// ---- Locks

TEST_F(HomeViewTest, ATutorialLeavesTheMapToThePlayer) {
  Begin(kEverything);
  view->SetTutorialLock(true);
  EXPECT_THAT(PressAll(), UnorderedElementsAreArray(
                              {"compass", "gyro", "closer", "farther", "reset", "charge", "menu", "rank"}));
  view->SetTutorialLock(false);
  Frames(30);
  view->OnClickRootMenu();  // opens the menu again, which the last press has closed
  Frames(30);
  EXPECT_THAT(PressAll(), IsSupersetOf({"PlayerStatus", "MyMessageBox", "note", "flag", "remote"}));
}

TEST_F(HomeViewTest, NothingAnswersDuringAFlowOrAChange) {
  Begin(kEverything);
  view->SetTouchLock(true);
  EXPECT_THAT(PressAll(), IsEmpty());
  view->SetTouchLock(false);
  view->SetFieldMode(FieldMode::Remote);
  Frames(1);
  view->m_MapAids->m_ButtonPlus->Click();
  EXPECT_THAT(calls, IsEmpty());
  Frames(30);
  view->m_MapAids->m_ButtonPlus->Click();
  EXPECT_THAT(calls, ElementsAre("closer"));
}

// A player in a hurry taps the menu before the last button has appeared.
TEST_F(HomeViewTest, TheMainMenuAnswersWhileControlsComeIn) {
  Begin(kEverything, FieldMode::Remote);
  view->SetFieldMode(FieldMode::Normal);
  Frames(1);
  ASSERT_TRUE(view->IsMoving());
  view->m_MainMenu->m_Entries.front().button->Get<engine::Button>()->Click();
  EXPECT_THAT(calls, ElementsAre("PlayerStatus"));
}

// ---- Counters

TEST_F(HomeViewTest, CountdownsTellTheTimeAndFillTheirRing) {
  Begin(kEverything);
  constexpr std::int64_t kDay = 86'400;
  const struct {
    Countdown& countdown;
    std::int64_t left, span;
    const char* words;
    float ring;
  } kCases[] = {{*view->m_RangePaint, 2 * kDay, kDay, "48時間後", 0},
                {*view->m_RangePaint, kDay, kDay, "24時間後", 0},
                {*view->m_RangePaint, 3600, 7200, "60分後", .5f},
                {*view->m_RangePaint, 59, 118, "59秒後", .5f},
                {*view->m_RangePaint, 0, 120, "", 1},
                {*view->m_RangePaint, -5, 120, "", 1},
                {*view->m_CircleExpansion, 7200, 7200, "残り120分", 1},
                {*view->m_CircleExpansion, 59, 118, "残り59秒", .5f},
                {*view->m_CircleExpansion, 0, 120, "", 0}};
  for (const auto& [countdown, left, span, words, ring] : kCases) {
    countdown.Set(kNow + left, span);
    EXPECT_EQ(countdown.m_TextTime->text(), words);
    EXPECT_FLOAT_EQ(countdown.m_ImageTime->fillAmount(), ring) << words;
    EXPECT_EQ(countdown.isRunning(), left > 0);
  }
  view->m_RangePaint->Set(kNow + 2, 10);
  clock.SetUnixTimeMillisecond((kNow + 1) * 1000);
  Frames(1);
  EXPECT_EQ(view->m_RangePaint->m_TextTime->text(), "1秒後");
}

TEST_F(HomeViewTest, TheGaugeReachesARankOnlyWhenThePlayerHasBeenTold) {
  Begin(kBeginner);
  const RankGauge& gauge = *view->m_Status;
  const auto shows = [&] {
    return gauge.m_TextRank->text() + (gauge.m_SliderRankExp->value() == 1 ? " full" : "");
  };
  EXPECT_EQ(shows(), "1");
  game().ReflectRankExp(700);  // enough for rank 3
  Frames(60);
  EXPECT_EQ(shows(), "1 full");
  view->SetUp(Events());  // another screen was open
  Frames(60);
  EXPECT_EQ(shows(), "1 full");
  view->m_Status->SetLimitRank(2);
  Frames(60);
  EXPECT_EQ(shows(), "2 full");
  view->m_Status->SetLimitRank(3);
  Frames(60);
  EXPECT_EQ(shows(), "3");
  EXPECT_NEAR(gauge.m_SliderRankExp->value(), game().playerWork()->rankProgress().bar(), 1e-5);
  EXPECT_EQ(game().playerWork()->gaugeRank(), 3) << "the next view goes on from here";
}

TEST_F(HomeViewTest, BadgesCountToNinetyNine) {
  Begin(kEverything);
  const auto& badge = *view->m_PresentBoxBadge;
  for (const auto& [count, words] : {std::pair(150, "99"), std::pair(3, "3")}) {
    game().badges().Reflect(network::records::BadgeCountResult{count, 0, 0});
    Frames(1);
    EXPECT_TRUE(badge.object().activeInHierarchy());
    EXPECT_EQ(badge.text(), words);
  }
  game().badges().Reflect(network::records::BadgeCountResult{0, 0, 0});
  Frames(1);
  EXPECT_FALSE(badge.object().activeInHierarchy());
}

// ---- Aids of the map

TEST(EdgeOnTheWay, KeepsTheDirection) {
  const engine::Area room{{-100, -200}, {50, 300}};
  const struct {
    glm::vec2 way, edge;
  } kCases[] = {{{0, 900}, {0, 300}},       {{0, -1}, {0, -200}},      {{10, 0}, {50, 0}},
                {{-500, 0}, {-100, 0}},     {{100, 200}, {50, 100}},   {{10, 300}, {10, 300}},
                {{-400, 400}, {-100, 100}}, {{-10, -400}, {-5, -200}}, {{0, 0}, {0, 300}}};
  for (const auto& [way, edge] : kCases) {
    EXPECT_LT(glm::distance(EdgeOnTheWay(way, room), edge), .001f) << way.x << ", " << way.y;
  }
}

TEST_F(HomeViewTest, TheZoomIsToldWhenItHasChanged) {
  Begin(kEverything);
  const auto isTold = [&] { return view->aids().m_ZoomLevelText->object().activeInHierarchy(); };
  view->aids().SetZoomLevel(true, true, 4);
  EXPECT_FALSE(isTold()) << "the first is where the player left it";
  view->aids().SetZoomLevel(false, true, 3);
  EXPECT_TRUE(isTold());
  EXPECT_FALSE(view->aids().m_ButtonPlus->interactable());
  view->aids().m_ResetCamera->Click();
  EXPECT_FALSE(isTold());
}

TEST_F(HomeViewTest, NamesKeepClearOfACelebration) {
  engine::Catalogue::Current().SetAssets("assets");
  ui::AddProductionTemplates();
  field::Map world;
  world.takenPlaces = engine::Object::Create("places").Add<field::TakenPlaces>();
  engine::Object::Create("controls", ui::UIRoot::FindRoot("Root Main")).Add<ControlPlaces>(world);
  const auto isFree = [&](const engine::Graphic& graphic) {
    const auto corners = graphic.rect().corners();
    std::vector<field::LabelBox> name{{.centre = (corners[0] + corners[2]) / 2.f, .size = {9, 9}}};
    world.takenPlaces->Arrange(field::TakenPlaces::NamesOfThings, name);
    return name[0].shown;
  };
  ui::RankupProduction::Show(1, 2, [] {});
  const auto& celebration = *ui::UIRoot::FindRoot("Root Foreground")->GetInChildren<ui::RankupProduction>();
  EXPECT_TRUE(isFree(*celebration.m_ImageIcon));
  Frames(60);
  EXPECT_FALSE(isFree(*celebration.m_ImageIcon));
  EXPECT_FALSE(isFree(*celebration.m_TitleText));
  EXPECT_FALSE(isFree(*celebration.m_NameText));
}

}  // namespace
}  // namespace screens
