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

// All controls over the map: it shows what the game's state holds, and tells the screen what was tapped. What
// a tap means, the screen decides.
class HomeView : public engine::Component {
 public:
  HomeView(state::Game& game, const field::Map& map) : game(game), map(map) {}

  state::Game& game;
  const field::Map& map;

  // Filled as a whole by the screen. Nothing comes while the view is locked, but for onClickScreen and
  // onHoldZoom while controls come and go.
  struct Events {
    std::function<void(const std::string& name)> onClickScreen;  // a menu's screen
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

  // -- What is there. The groups of controls come and go by mode, zoom, and the functions of the rank.
  void Open(FieldMode mode, bool isRootMenuOpen);  // with those that are there at once
  void SetFieldMode(FieldMode mode);
  void SetMapLevel(float level) { isZoomedIn_ = level > kNearLevel; }
  void Close() { isOpen_ = false; }
  bool isOpen() const { return isOpen_; }
  bool IsMoving() const { return m_Groups->IsMoving(); }
  void RestoreMenuItems();  // after the rank or its functions have changed

  // -- Locks
  bool isInputLocked() const { return touchLock_ || IsMoving(); }
  void SetTouchLock(bool locked) { touchLock_ = locked; }  // a flow of the screen is running
  void SetTutorialLock(bool locked);                       // nothing but the map and what moves it
  void SetMenuBlock(bool blocked) { m_ForegroundAllMenu->SetActive(blocked); }

  // -- Counters and buttons that change only when the screen says so; all others do by themselves
  void SetWalkingPoints(bool animate);
  void SetRangePaint();
  void SetEfficacies();  // circle expansion, auto paint, flag, background
  // Tells of the new ranks; the gauge follows page by page.
  void SetRankup(int oldRank, int newRank, std::function<void()> onFinish,
                 std::function<void()> onRankupCircle);

  // -- Aids of the map
  MapAids& aids() const { return *m_MapAids; }
  void SetStampRallySpots(bool isSingleSpot);  // what the footer says
  void ShowTutorialMessage(masterdata::TutorialKind kind, std::function<void()> onClosed) {
    m_TutorialMessage->Show(kind, std::move(onClosed));
  }
  NoteMenu& notes() const { return *m_NoteMenu; }

  // The ground under the mark where a note is put; none above the horizon.
  std::optional<glm::vec3> GetVerticalPutTargetPosition() const;
  void PlayGain() { gainPulse_ = 1; }  // something that raises the rank has arrived

  // -- Parts of the template
  engine::Wired<MenuGroups> m_Groups{"m_Groups"};
  engine::Wired<engine::Object> m_ForegroundAllMenu{"m_ForegroundAllMenu"};
  engine::Wired<RankGauge> m_Status{"m_Status"};
  engine::Wired<ui::RunningNumber> m_TextWalkStone{"m_TextWalkStone"};
  engine::Wired<engine::Text> m_PresentBoxBadge{"m_PresentBoxBadge"}, m_FooterText{"m_FooterText"};
  engine::Wired<ui::WalkingPointWindow> m_WalkingPoints{"m_WalkingPoints"};
  engine::Wired<Countdown> m_RangePaint{"m_RangePaint"}, m_CircleExpansion{"m_CircleExpansion"},
      m_AutoPaint{"m_AutoPaint"};
  // A feature with its button, there once the rank has opened it.
  struct Feature {
    engine::Ref<engine::Object> button;
    std::function<bool(const state::PlayerWork&)> isOpen;
  };
  std::vector<Feature> m_Features;
  MenuSet m_FeatureGroups = 0;  // round buttons; the first lesson locks them
  engine::Wired<engine::Image> m_FlagOn{"m_FlagOn"}, m_BackgroundOn{"m_BackgroundOn"};
  engine::Wired<MapAids> m_MapAids{"m_MapAids"};
  engine::Wired<RemotePrices> m_RemotePrices{"m_RemotePrices"};
  engine::Wired<MainMenu> m_MainMenu{"m_MainMenu"};
  engine::Wired<NoteMenu> m_NoteMenu{"m_NoteMenu"};
  engine::Wired<TutorialBar> m_TutorialMessage{"m_TutorialMessage"};

  // What the template binds to a tap.
  template <class... Args, class... Values>
  void Raise(std::function<void(Args...)> Events::* event, Values... values) const {
    if (!IsMoving()) RaiseAtOnce(event, values...);
  }
  // Also while controls come and go.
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
  bool isZoomedIn_ = false, zoomLevelDisplay_ = false;  // now, and when the groups were last chosen
  float gainPulse_ = 0;                                 // 1 when something has just arrived
};

// Fills the room of the screen.
HomeView& AddHomeView(engine::Object& room, state::Game& game, const field::Map& map);

}  // namespace screens
