#pragma once

#include "ui/dialogs/dialog.h"

namespace screens {

// Base of the windows for notes, which have special sounds when they open and close.
class NoteDialog : public ui::Dialog {
 protected:
  using Dialog::Dialog;

  void Appear() {
    PlayDelaySound(ui::SoundSetting::Type::Info);
    Open(ui::SoundSetting::Type::Open);
  }
  // Closes the window when nothing was done with the note.
  void Leave(const std::function<void()>& callback) {
    if (!isDecided()) ui::SoundSetting::PlaySound(ui::SoundSetting::Type::Close);
    Decide(callback);
  }
};

}  // namespace screens
