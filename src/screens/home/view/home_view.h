#pragma once

#include <functional>
#include <string>

#include "screens/destinations/home.h"
#include "screens/home/view/countdown.h"
#include "screens/home/view/main_menu.h"
#include "screens/home/view/map_aids.h"
#include "screens/home/view/menu_groups.h"
#include "screens/home/view/note_menu.h"
#include "screens/home/view/rank_gauge.h"
#include "screens/home/view/remote_prices.h"
#include "screens/home/view/tutorial_bar.h"
#include "ui/field_dialogs/walking_point_window.h"
#include "ui/widgets/running_number.h"

namespace field {
struct Map;
}
namespace state {
class Game;
}

namespace screens {

// All controls over the map. The view shows the game's state, and passes taps on to the screen, which decides
// what they do.
class HomeView : public engine::Component {
 public:
  HomeView(state::Game& game, const field::Map& map) : game(game), map(map) {}

  state::Game& game;
  const field::Map& map;

  // Callbacks for taps, all set by the screen. None is called while the view is locked. While controls fade
  // in or out, only onClickScreen and onHoldZoom are called.
  struct Events {
    std::function<void(const std::string& name)> onClickScreen;  // opens a screen of the menu
    std::function<void()> onClickCameraReset, onClickCompass, onClickGyro;
    std::function<void(bool closer)> onClickZoomLevel, onHoldZoom;
    std::function<void()> onClickRank;
    std::function<void()> onClickWalkingPointCharge;
    std::function<void()> onClickRemoteModeBegin, onClickNormalModeReturn, onClickRemoteModeHelp;
    std::function<void()> onClickRangePaint, onClickCircleExpansion, onClickFlag, onClickBackground;
    std::function<void(bool isOpen)> onRootMenuChanged;
    // -- The note menu
    std::function<void()> onClickNote, onClickNoteMenuBack, onClickNoteMenuClose, onClickNoteMenuBuy,
        onClickNoteMenuPut, onClickNoteMenuList, onClickNoteMenuPutDecide, onClickNoteMenuPutCancel;
    std::function<void(const NoteRef&)> onClickNoteMenuHistoryView, onClickNoteMenuHistoryEdit,
        onClickNoteMenuDetail;
  };
  void SetUp(Events events);

  // -- Visible controls. Their groups depend on the mode, the zoom, and the functions that the rank has
  // unlocked.
  void Open(FieldMode mode, bool isRootMenuOpen);  // shows the controls of the mode without animation
  void SetFieldMode(FieldMode mode);
  void SetMapLevel(float level) { isZoomedIn_ = level > kNearLevel; }
  void Close() { isOpen_ = false; }
  bool isOpen() const { return isOpen_; }
  bool IsMoving() const { return m_Groups->IsMoving(); }
  void RestoreMenuItems();  // call this after the rank or its functions have changed

  // -- Locks
  bool isInputLocked() const { return touchLock_ || IsMoving(); }
  void SetTouchLock(bool locked) { touchLock_ = locked; }  // locked while the screen is busy
  void SetTutorialLock(bool locked);                       // locked: only the map and its camera buttons work
  void SetMenuBlock(bool blocked) { m_ForegroundAllMenu->SetActive(blocked); }

  // -- Counters and buttons that the screen has to update; all others update themselves
  void SetWalkingPoints(bool animate);
  void SetRangePaint();
  void SetEfficacies();  // updates circle expansion, auto paint, flag and background
  // Celebrates new ranks in a window. The rank gauge rises with each of its pages.
  void SetRankup(int oldRank, int newRank, std::function<void()> onFinish,
                 std::function<void()> onRankupCircle);

  // -- Aids of the map
  MapAids& aids() const { return *m_MapAids; }
  void SetStampRallySpots(bool isSingleSpot);  // sets the footer's text, for one spot or a whole rally
  void ShowTutorialMessage(state::TutorialGuideKind kind, TutorialBar::OnClosed onClosed) {
    m_TutorialMessage->Show(kind, std::move(onClosed));
  }
  NoteMenu& notes() const { return *m_NoteMenu; }

  // Returns the point on the ground below the pin for a new note; empty if the pin is above the horizon.
  std::optional<glm::vec3> GetVerticalPutTargetPosition() const;
  void PlayGain() { gainPulse_ = 1; }  // makes the rank gauge pulse when the player gains something

  // -- Parts of the template
  engine::Wired<MenuGroups> m_Groups{"m_Groups"};
  engine::Wired<engine::Object> m_ForegroundAllMenu{"m_ForegroundAllMenu"};
  engine::Wired<RankGauge> m_Status{"m_Status"};
  engine::Wired<ui::RunningNumber> m_TextWalkStone{"m_TextWalkStone"};
  engine::Wired<engine::Text> m_PresentBoxBadge{"m_PresentBoxBadge"}, m_FooterText{"m_FooterText"};
  engine::Wired<ui::WalkingPointWindow> m_WalkingPoints{"m_WalkingPoints"};
  engine::Wired<Countdown> m_RangePaint{"m_RangePaint"}, m_CircleExpansion{"m_CircleExpansion"},
      m_AutoPaint{"m_AutoPaint"};
  // A feature whose button is visible once the rank has unlocked it.
  struct Feature {
    engine::Ref<engine::Object> button;
    std::function<bool(const state::PlayerWork&)> isOpen;
  };
  std::vector<Feature> m_Features;
  MenuSet m_FeatureGroups = 0;  // groups of the round buttons, which are locked during the first tutorial
  engine::Wired<engine::Image> m_FlagOn{"m_FlagOn"}, m_BackgroundOn{"m_BackgroundOn"};
  engine::Wired<MapAids> m_MapAids{"m_MapAids"};
  engine::Wired<RemotePrices> m_RemotePrices{"m_RemotePrices"};
  engine::Wired<MainMenu> m_MainMenu{"m_MainMenu"};
  engine::Wired<NoteMenu> m_NoteMenu{"m_NoteMenu"};
  engine::Wired<TutorialBar> m_TutorialMessage{"m_TutorialMessage"};

  // Calls one of the screen's callbacks, unless the view is locked or controls fade in or out.
  template <class... Args, class... Values>
  void Raise(std::function<void(Args...)> Events::* event, Values... values) const {
    if (!IsMoving()) RaiseAtOnce(event, values...);
  }
  // Calls one of the screen's callbacks, even while controls fade in or out.
  template <class... Args, class... Values>
  void RaiseAtOnce(std::function<void(Args...)> Events::* event, Values... values) const {
    if (!touchLock_ && events_.*event) (events_.*event)(values...);
  }
  void OnClickRootMenu();

  void OnUpdate() override;

 private:
  static constexpr float kNearLevel = 15;

  void ShowGroups();

  Events events_;
  FieldMode fieldMode_ = FieldMode::None;
  bool isOpen_ = false, touchLock_ = false, tutorialLock_ = false;
  // Whether the map is near: now, and when the groups were last chosen.
  bool isZoomedIn_ = false, zoomLevelDisplay_ = false;
  float gainPulse_ = 0;  // strength of the rank gauge's pulse, falling from 1 to 0
};

// Adds the view, which fills the room.
HomeView& AddHomeView(engine::Object& room, state::Game& game, const field::Map& map);

}  // namespace screens
