#include "ui/field_dialogs/field_dialog.h"

namespace ui {

void FieldDialog::Open() {
  PlayDelaySound(SoundSetting::Type::Info);
  SoundSetting::PlaySound(SoundSetting::Type::Open);
  Dialog::Open();
}

void FieldDialog::Answer(const OnClick& callback) {
  if (isDecided()) return;
  Decide(callback);
  SoundSetting::PlaySound(SoundSetting::Type::Close);
}

}  // namespace ui
