#pragma once

#include "engine/scene/component.h"
#include "ui/dialogs/message_box.h"

namespace app {

// What the player learns of a server that doesn't answer: a line on the map when nothing gets through, and
// one with the next answer. A player who can do nothing but wait, for the server or for a screen that doesn't
// get ready, is asked whether to go on, or back to where that began. Where there is no way back, the title
// is. Belongs to the first scene.
class LostConnection : public engine::Component {
 public:
  void OnUpdate() override;

 private:
  void TryAgain(double now);
  void Tell();
  void Ask(const char* question, const char* yes);
  static void Leave();

  engine::Ref<ui::AnyMessageBox> question_;
  double freeSince_ = 0;   // when the player could last do something
  double readySince_ = 0;  // when a screen was last there
  double nextAttempt_ = 0;
  double connectedAt_ = 0;  // when something last got through
  bool isTold_ = false;     // that it is lost
};

}  // namespace app
