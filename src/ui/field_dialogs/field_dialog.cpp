#include "ui/field_dialogs/field_dialog.h"

namespace ui {

void FieldDialog::Open() {
  PlayDelaySound(SoundSetting::Type::Info);
  Dialog::Open(SoundSetting::Type::Open);
}

void FieldDialog::Answer(const OnClick& callback) {
  if (isDecided()) return;
  Decide(callback);
  SoundSetting::PlaySound(SoundSetting::Type::Close);
}

}  // namespace ui
