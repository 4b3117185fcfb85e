#pragma once

#include "bench/drawn_game.h"
#include "field/camera/camera_controller.h"
#include "screens/home/view/home_view.h"
#include "state/game/game.h"

// The map during play: a player of rank 8 walks down the street with all controls visible.
class LiveMap : public DrawnGame {
 public:
  LiveMap() {
    RunUntilCalm();
    game.state->work.ReflectRankExp(kEverything);
    RunUntilCalm();
    // At rank 8, a lesson in painting from afar starts. It isn't part of the measurement, so it is skipped.
    auto& home = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
    home.m_TutorialMessage->OnClickSkip();
    RunUntilCalm();
    home.m_WalkingPoints->onClickRemoteModeEnd();
    RunUntilCalm();
    game.map->rig->zoom().SetZoomLevelIndex(kStreet);
    game.steering.direction = {0, 1};
  }

 private:
  static constexpr int kStreet = 9;         // index of the zoom level
  static constexpr int kEverything = 9000;  // enough experience for all controls
};
