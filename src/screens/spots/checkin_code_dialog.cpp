#include "screens/spots/checkin_code_dialog.h"

#include "engine/unicode/utf8.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/dialogs/message_box.h"

namespace App::Sequence::SpotDetail {

namespace {

constexpr std::size_t kCodeLength = 6;

}  // namespace

void CheckinCodeDialog::Show(const std::string& checkinCode, std::function<void()> onCheckin) {
  auto& window = Make<CheckinCodeDialog>();
  window.m_CheckinCode = checkinCode;
  window.m_OnCheckin = std::move(onCheckin);
  window.Open();
}

void CheckinCodeDialog::OnCreate() {
  Dialog::OnCreate();
  m_CheckinCodeButton->SetInteractable(false);
  m_InputFieldCheckinCode->onValueChanged.AddFixed([this](const std::string& code) {
    m_CheckinCodeButton->SetInteractable(engine::CountCharacters(code) == kCodeLength);
  });
}

void CheckinCodeDialog::OnClickCheckinCode() {
  if (m_InputFieldCheckinCode->text() == m_CheckinCode) return Decide(m_OnCheckin);
  UI::MessageBox::Show(UI::ClientText("SPOT_CHECKIN_CODE_ERROR_MESSAGE"),
                       UI::ClientText("SPOT_CHECKIN_CODE_ERROR_TITLE"));
}

void AddCheckinCodeDialog() {
  UI::AddDialog<CheckinCodeDialog>(
      {.icon = UI::Theme::Icon::Pen}, [](CheckinCodeDialog& w, UI::DialogFrame& f) {
        f.AddTitle("SPOT_CODE_TITLE");
        f.AddText(0, "SPOT_CODE_HINT", UI::Theme::kSmallSize);
        w.m_InputFieldCheckinCode = f.AddInput();
        f.AddButton("SYSTEM_BUTTON_CANCEL", UI::Theme::ButtonStyle::Secondary, [&w] { w.OnClickBack(); });
        w.m_CheckinCodeButton = f.AddButton("SPOT_BUTTON_CHECKIN", UI::Theme::ButtonStyle::Primary, [&w] {
                                   w.OnClickCheckinCode();
                                 }).button;
      });
}

}  // namespace App::Sequence::SpotDetail
