#pragma once

#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "screens/kit/screen.h"

namespace App::Sequence {

// The map that the player walks on, with the little that has to be known while walking: rank, walking points
// and walk stones. A tap opens the blocks around it; with the switch, walking points paint the neighbours of
// painted blocks from afar. Goes by the name "Home".
class FieldScreen : public Screen {
 public:
  // -- Parts of the template
  engine::Wired<engine::Text> m_TextRank{"m_TextRank"}, m_TextQmp{"m_TextQmp"},
      m_TextWalkStone{"m_TextWalkStone"}, m_TextRemote{"m_TextRemote"};
  engine::Wired<engine::Button> m_ButtonRemote{"m_ButtonRemote"};
  void ToggleRemoteMode();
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

  float m_CounterPulse = 0;  // of the rank: 1 when a ball has just arrived
};

// Puts the screen into the game.
void AddFieldScreen();

}  // namespace App::Sequence
