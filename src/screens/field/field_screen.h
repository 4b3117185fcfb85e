#pragma once

#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "screens/field/announcer.h"
#include "screens/kit/screen.h"
#include "ui/field_dialogs/walking_point_window.h"

namespace App::Sequence {

// The map that the player walks on, with the little that has to be known while walking: rank, walking points
// and walk stones. A tap opens the blocks around it; with the switch, walking points paint the neighbours of
// painted blocks from afar. Goes by the name "Home".
class FieldScreen : public Screen {
 public:
  // -- Parts of the template
  engine::Wired<engine::Text> m_TextRank{"m_TextRank"};
  engine::Wired<UI::RunningNumber> m_TextWalkStone{"m_TextWalkStone"};
  engine::Wired<UI::WalkingPointWindow> m_WalkingPoints{"m_WalkingPoints"};
  void SetRemoteMode(bool on);
  engine::Wired<Announcer> m_Announcer{"m_Announcer"};  // while the screen is open
  // Brings the camera back to the player.
  engine::Wired<engine::Button> m_ButtonCameraReset{"m_ButtonCameraReset"};
  void OnClickCameraReset();

  void OnUpdate() override;
  void Open() override;
  void Close() override;

 protected:
  bool IsReady() override;
  void SetUp() override;

 private:
  void OnTap(const std::string& blockId, const glm::vec3& position);
  void Tap(const std::string& blockId, const glm::vec3& position);
  void TapOrRemote(const std::string& blockId, const glm::vec3& position);
  void AimEnergyBalls();
  void PlayMusic();  // by the time of day
  void ShowWalkingPoints();

  float m_CounterPulse = 0;  // of the rank: 1 when a ball has just arrived
  bool m_HasShownPoints = false;
};

// Puts the screen into the game.
void AddFieldScreen();

}  // namespace App::Sequence
