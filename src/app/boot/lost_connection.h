#pragma once

#include "engine/scene/component.h"
#include "ui/dialogs/message_box.h"

namespace app {

// Tells the player when the server doesn't answer: with a notice on the map when the connection is lost, and
// another one when it is back. If the player can only wait, for the server or for a screen that doesn't open,
// a window offers to keep waiting or to go back, or to return to the title if there is no way back. Belongs
// to the first scene.
class LostConnection : public engine::Component {
 public:
  void OnUpdate() override;

 private:
  void TryAgain(double now);
  void Tell();
  void AskAboutServer();
  void Ask(const char* question, const char* yes);
  static void Leave();

  engine::Ref<ui::AnyMessageBox> question_;
  double freeSince_ = 0;   // when the player was last able to act
  double readySince_ = 0;  // when a screen was last open
  double nextAttempt_ = 0;
  double connectedAt_ = 0;  // when a request last succeeded
  bool isTold_ = false;     // whether the player knows that the connection is lost
};

}  // namespace app
