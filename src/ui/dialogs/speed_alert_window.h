#pragma once

#include <memory>

#include "ui/dialogs/dialog.h"

namespace App::UI {

// Asks the player to look up from the screen while moving. There is at most one; the back key answers it
// before everything else.
class SpeedAlertWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "SpeedAlertWindow",
                                    .backKey = DialogKind::BackKey::AnsweredDespiteLocks,
                                    .locksWhileMoving = true};

  // False while another one is on its way or open: ask again later.
  static bool Show(std::function<void()> onClickOk);

  // -- Parts of the template
  engine::Wired<engine::Object> m_OkButton{"m_OkButton"};
  void OnClickOk();

  SpeedAlertWindow() : Dialog(kKind) {}

 private:
  void OnBackKey() override { OnClickOk(); }

  // Held from the request until the window begins to close, or is lost on the way.
  static inline std::weak_ptr<void> s_CreateRequest;
  std::shared_ptr<void> m_CreateRequest;
  std::function<void()> m_OnClickOk;
};

}  // namespace App::UI
