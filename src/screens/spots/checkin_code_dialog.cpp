#include "screens/spots/checkin_code_dialog.h"

#include "engine/unicode/utf8.h"
#include "framework/objects/call.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/dialogs/message_box.h"
#include "ui/theme/screen_parts.h"

namespace screens {

namespace {

constexpr std::size_t kCodeLength = 6;

}  // namespace

void CheckinCodeDialog::Show(const std::string& checkinCode, std::function<void()> onCheckin) {
  auto& window = Make<CheckinCodeDialog>();
  window.checkinCode_ = checkinCode;
  window.onCheckin_ = std::move(onCheckin);
  window.Open(ui::SoundSetting::Type::Open);
}

void CheckinCodeDialog::OnCreate() {
  Dialog::OnCreate();
  m_CheckinCodeButton->SetInteractable(false);
  m_InputFieldCheckinCode->onValueChanged.AddFixed([this](const std::string& code) {
    m_CheckinCodeButton->SetInteractable(engine::CountCharacters(code) == kCodeLength);
  });
}

void CheckinCodeDialog::OnClickCheckinCode() {
  if (m_InputFieldCheckinCode->text() == checkinCode_) return Decide(onCheckin_);
  ui::MessageBox::Show(ui::ClientText("SPOT_CHECKIN_CODE_ERROR_MESSAGE"),
                       ui::ClientText("SPOT_CHECKIN_CODE_ERROR_TITLE"), nullptr,
                       framework::WhileAlive(*this, [this](auto) { m_Shake->Shake(); }));
}

void AddCheckinCodeDialog() {
  ui::AddDialog<CheckinCodeDialog>(
      {.icon = ui::theme::Icon::Pen}, [](CheckinCodeDialog& w, ui::DialogFrame& f) {
        f.AddTitle("SPOT_CODE_TITLE");
        f.AddText(0, "SPOT_CODE_HINT", ui::theme::kSmallSize);
        engine::InputField& input = f.AddInput();
        w.m_InputFieldCheckinCode = input;
        ui::theme::TakeCode(input);
        w.m_Shake = input.object().Add<ui::TransformShake>();
        f.AddButton("SYSTEM_BUTTON_CANCEL", ui::theme::ButtonStyle::Secondary, [&w] { w.OnClickBack(); });
        w.m_CheckinCodeButton = f.AddButton("SPOT_BUTTON_CHECKIN", ui::theme::ButtonStyle::Primary, [&w] {
                                   w.OnClickCheckinCode();
                                 }).button;
      });
}

}  // namespace screens
