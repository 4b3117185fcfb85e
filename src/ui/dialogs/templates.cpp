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
using enum Theme::ButtonStyle;

void AddMessageBox(const char* suffix, float width, float textHeight) {
  AddDialog<MessageBox>(
      {.width = width},
      [textHeight](MessageBox& w, DialogFrame& f) {
        w.m_Background = f.shade().object();
        w.m_TextTitle = f.AddTitle();
        w.m_TextMessage = f.AddText(textHeight);
        w.m_NoButton = f.AddButton("SYSTEM_BUTTON_NO", Secondary, [&w] { w.OnClickNo(); }).button.object();
        w.m_YesButton = f.AddButton("SYSTEM_BUTTON_YES", Primary, [&w] { w.OnClickYes(); }).button.object();
        w.m_CloseButton =
            f.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickClose(); }).button.object();
      },
      suffix);
}

void AddAutoCloseMessageBox(const char* suffix, float width) {
  AddDialog<AutoCloseMessageBox>(
      {.width = width},
      [](AutoCloseMessageBox& w, DialogFrame& f) {
        w.m_Background = f.shade().object();
        w.m_TextMessage = f.AddText();
        auto& tap = f.panel().object().Add<engine::PointerTrigger>();
        tap.Add(engine::PointerTrigger::Click, [&w](auto&) { w.OnClickClose(); });
      },
      suffix);
}

void AddNetworkWindows() {
  AddDialog<NetworkErrorWindow>({.icon = Icon::Info}, [](NetworkErrorWindow& w, DialogFrame& f) {
    w.m_RootMessageWithCode = f.BeginGroup("MessageWithCode");
    w.m_TextMessage = f.AddText();
    w.m_TextErrorCode = f.AddText(0, nullptr, Theme::kSmallSize);
    w.m_TextErrorCode->SetColour(Theme::kInkSoft);
    f.EndGroup();
    w.m_TextMessageWithoutCode = f.AddText();
    w.m_TextButton = f.AddButton(nullptr, Primary, [&w] { w.OnClickClose(); }).label;
  });
  AddDialog<MaintenanceWindow>({.icon = Icon::Settings}, [](MaintenanceWindow& w, DialogFrame& f) {
    f.AddTitle("SYSTEM_DIALOG_MAINTENANCE");
    w.m_TextMessage = f.AddText();
    f.AddButton("SYSTEM_BUTTON_NEWS", Secondary, [&w] { w.OnClickNews(); });
    f.AddButton("SYSTEM_BUTTON_RETURN_TITLE", Primary, [&w] { w.OnClickReturn(); });
  });
  AddDialog<BanWindow>({.icon = Icon::Lock}, [](BanWindow& w, DialogFrame& f) {
    f.AddTitle("SYSTEM_DIALOG_ATTENTION");
    w.m_TextMessage = f.AddText();
    f.AddButton("SYSTEM_BUTTON_INQUIRY", Secondary, [&w] { w.OnClickInquiry(); });
    w.m_ButtonActionText = f.AddButton(nullptr, Primary, [&w] { w.OnClickAction(); }).label;
  });
}

void AddPlainWindows() {
  AddDialog<ErrorWindow>({}, [](ErrorWindow& w, DialogFrame& f) {
    w.m_GraphicCast = f.shade();
    w.m_TextTitle = f.AddTitle();
    w.m_TextMessage = f.AddText();
    w.m_TextInfo = f.AddText(0, nullptr, Theme::kSmallSize);
    w.m_TextInfo->SetColour(Theme::kInkSoft);
    w.m_ButtonNo = f.AddButton("SYSTEM_BUTTON_NO", Secondary, [&w] { w.OnClickNo(); }).button;
    w.m_ButtonYes = f.AddButton("SYSTEM_BUTTON_YES", Primary, [&w] { w.OnClickYes(); }).button;
    w.m_ButtonOK = f.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickOK(); }).button;
  });
  AddDialog<InputMessageBox>({}, [](InputMessageBox& w, DialogFrame& f) {
    w.m_GraphicCast = f.shade();
    w.m_TextTitle = f.AddTitle();
    w.m_InputMessage = f.AddInput();
    f.AddButton("SYSTEM_BUTTON_NO", Secondary, [&w] { w.OnClickNo(); });
    f.AddButton("SYSTEM_BUTTON_YES", Primary, [&w] { w.OnClickYes(); });
  });
  AddDialog<SpeedAlertWindow>({.icon = Icon::Walk}, [](SpeedAlertWindow& w, DialogFrame& f) {
    f.AddTitle("SPEED_ALERT_TITLE");
    f.AddText(0, "SPEED_ALERT_MESSAGE");
    f.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickOk(); });
  });
}

}  // namespace

void AddDialogTemplates() {
  AddMessageBox("", Theme::kPanelWidth, 0);
  AddMessageBox("L", Theme::kPanelWidth, 160);
  AddMessageBox("XL", 508, 260);
  AddAutoCloseMessageBox("", Theme::kPanelWidth);
  AddAutoCloseMessageBox("S", 340);
  AddNetworkWindows();
  AddPlainWindows();
}

}  // namespace App::UI
