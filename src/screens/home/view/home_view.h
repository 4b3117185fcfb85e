#pragma once

#include <functional>
#include <string>

#include "engine/canvas/canvas_group.h"
#include "screens/home/parameters/home_parameters.h"
#include "state/game/session/announce_manager.h"

namespace App::Sequence::Home {

// All controls over the map: it shows what the game's state holds, and tells the screen what was tapped. What
// a tap means, the screen decides.
class HomeView : public engine::Component {
 public:
  // Filled as a whole by the screen. Nothing comes while the view is locked.
  struct Events {
    std::function<void(const std::string& name)> onClickScreen;  // a menu's screen
    std::function<void()> onClickCameraReset, onClickCompass;
    std::function<void(bool closer)> onClickZoomLevel;
    std::function<void()> onClickWalkingPointCharge;
    std::function<void()> onClickRemoteModeBegin, onClickNormalModeReturn;
    std::function<void(bool isReady)> onClickRangePaint;  // free of charge when it is ready
    std::function<void()> onClickCircleExpansion, onClickFlag, onClickBackground;
    std::function<void(bool isOpen)> onRootMenuChanged;
    // -- The note menu
    std::function<void()> onClickNote, onClickNoteMenuBack, onClickNoteMenuClose, onClickNoteMenuBuy,
        onClickNoteMenuPut, onClickNoteMenuList, onClickNoteMenuPutDecide, onClickNoteMenuPutCancel;
    std::function<void(const NoteRef&)> onClickNoteMenuHistoryView, onClickNoteMenuHistoryEdit,
        onClickNoteMenuDetail;
  };
  void SetUp(Events events);

  // -- What is there. The groups of controls slide in and out by mode, zoom, and the functions of the rank.
  void Open(FieldMode mode, bool isRootMenuOpen);
  void SetFieldMode(FieldMode mode);
  void Close();
  bool IsMoving() const;
  void RestoreMenuItems();  // after the rank or its functions have changed

  // -- Locks
  bool isInputLocked() const;
  void SetTouchLock(bool locked);     // a flow of the screen is running
  void SetTutorialLock(bool locked);  // nothing but the map and what moves it
  void SetMenuBlock(bool blocked);    // a sheet over all menus

  // -- Counters and buttons that follow the game's state; all others do by themselves, each frame
  void SetWalkingPoints(bool animate);
  void SetRangePaint();
  void SetEfficacies();  // circle expansion, auto paint, flag, background
  // Tells of the new ranks; the gauge follows page by page.
  void SetRankup(int oldRank, int newRank, std::function<void()> onFinish,
                 std::function<void()> onRankupCircle);

  // -- Aids of the map
  void SetFreeCamera(bool isFree);
  void SetCanResetCamera(bool can);
  void SetCompassAngle(float degrees);
  void SetZoomLevel(bool canGoCloser, bool canGoFarther, int level);
  void SetMapTarget(bool topViewMode, bool isDrag);
  void SetStampRallySpots(bool isSingleSpot);  // what the footer says
  // Stays until the player has done what it asks for, or skips it.
  void ShowTutorialMessage(Work::TutorialGuideKind kind, std::function<void(bool isSkipped)> onClosed);

  // -- The note menu. Each page is remembered as the screen's NoteMenuMode.
  NoteMenuMode noteMenuMode() const;
  void ShowNoteMenuNewNote();
  void ShowNoteMenuPutNote();
  void ShowNoteMenuDetail(const NoteRef& note, NoteMenuMode mode);

  // Points of the ground under what the view shows: where gains fly to, and where a note is put.
  glm::vec3 GetWorldPositionOfMainMenuButton() const;
  glm::vec3 GetVerticalPutTargetPosition() const;
};

// Fills the room of the screen.
HomeView& AddHomeView(engine::Object& room);

}  // namespace App::Sequence::Home
