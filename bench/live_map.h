#pragma once

#include "bench/drawn_game.h"
#include "field/camera/camera_controller.h"
#include "screens/home/view/home_view.h"
#include "state/game/game.h"

// The map as it is played: a player of rank 8 walks down the street with all controls in sight.
class LiveMap : public DrawnGame {
 public:
  LiveMap() {
    RunUntilCalm();
    game.state->work.ReflectRankExp(kEverything);
    RunUntilCalm();
    // The lesson in painting from afar has begun.
    auto& home = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
    home.m_TutorialMessage->OnClickSkip();
    RunUntilCalm();
    home.m_WalkingPoints->onClickRemoteModeEnd();
    RunUntilCalm();
    game.map->rig->zoom().SetZoomLevelIndex(kStreet);
    game.steering.direction = {0, 1};
  }

 private:
  static constexpr int kStreet = 9;         // row of zoom
  static constexpr int kEverything = 9000;  // the experience that opens all controls
};
