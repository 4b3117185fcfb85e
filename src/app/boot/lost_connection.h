#pragma once

#include "engine/scene/component.h"
#include "ui/dialogs/message_box.h"

namespace app {

// What the player learns of a server that doesn't answer: a line on the map when requests begin to wait for
// another attempt, and one when they have got through. A player who can do nothing but wait, for the server
// or for a screen that doesn't get ready, is asked whether to go on, or back to where that began. Where there
// is no way back, the title is. Belongs to the first scene.
class LostConnection : public engine::Component {
 public:
  void OnUpdate() override;

 private:
  void TryAgain(double now);
  void Tell(double now);
  void Ask(const char* question, const char* yes);
  static void Leave();

  engine::Ref<ui::AnyMessageBox> m_Question;
  double m_FreeSince = 0;   // when the player could last do something
  double m_ReadySince = 0;  // when a screen was last there
  double m_NextAttempt = 0;
  double m_LostSince = 0;  // when a request last waited for another attempt
  bool m_IsLost = false, m_IsTold = false;
};

}  // namespace app
