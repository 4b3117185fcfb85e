#include "ui/dialogs/templates.h"

#include "ui/dialogs/auto_close_message_box.h"
#include "ui/dialogs/ban_window.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/dialogs/error_window.h"
#include "ui/dialogs/maintenance_window.h"
#include "ui/dialogs/message_box.h"
#include "ui/dialogs/network_error_window.h"
#include "ui/dialogs/speed_alert_window.h"

namespace App::UI {

namespace {

using Theme::Icon;

template <class Window>
void Add(const DialogLook& look = {}, const char* suffix = "",
         std::function<void(Window&, DialogFrame&)> addMore = nullptr) {
  engine::Catalogue::Current().AddTemplate(
      std::string("Prefabs/UI/") + Window::kKind.name + suffix,
      [=](engine::Object& object) { BuildDialog<Window>(object, look, addMore); });
}

void AddCodeLine(NetworkErrorWindow& window, DialogFrame& frame) {
  window.m_RootMessageWithCode = frame.BeginGroup("MessageWithCode");
  window.m_TextMessage = frame.AddText();
  window.m_TextErrorCode = frame.AddText(0, nullptr, Theme::kSmallSize);
  window.m_TextErrorCode->SetColour(Theme::kInkSoft);
  frame.EndGroup();
  window.m_TextMessageWithoutCode = frame.AddText();
}

void AddDetails(ErrorWindow& window, DialogFrame& frame) {
  window.m_TextMessage = frame.AddText();
  window.m_TextInfo = frame.AddText(0, nullptr, Theme::kSmallSize);
  window.m_TextInfo->SetColour(Theme::kInkSoft);
  window.m_TextInfo->SetAnchor(engine::TextAnchor::UpperLeft);
}

void AddTap(AutoCloseMessageBox& box, DialogFrame& frame) {
  auto& tap = frame.panel().object().Add<engine::PointerTrigger>();
  tap.Add(engine::PointerTrigger::Click, [&box](auto&) { box.OnClickClose(); });
}

}  // namespace

void AddDialogTemplates() {
  Add<MessageBox>();
  Add<MessageBox>({.textHeight = 160}, "L");
  Add<MessageBox>({.width = 508, .textHeight = 260}, "XL");
  Add<NetworkErrorWindow>({.icon = Icon::Info}, "", AddCodeLine);
  Add<ErrorWindow>({}, "", AddDetails);
  Add<InputMessageBox>({}, "", [](InputMessageBox& w, DialogFrame& f) { w.m_InputMessage = f.AddInput(); });
  Add<MaintenanceWindow>({.icon = Icon::Settings, .titleId = "SYSTEM_DIALOG_MAINTENANCE"});
  Add<BanWindow>({.icon = Icon::Lock, .titleId = "SYSTEM_DIALOG_ATTENTION"});
  Add<SpeedAlertWindow>(
      {.icon = Icon::Walk, .titleId = "SPEED_ALERT_TITLE", .textId = "SPEED_ALERT_MESSAGE"});
  Add<AutoCloseMessageBox>({}, "", AddTap);
  Add<AutoCloseMessageBox>({.width = 340}, "S", AddTap);
}

}  // namespace App::UI
