#include "ui/dialogs/templates.h"

#include "ui/dialogs/auto_close_message_box.h"
#include "ui/dialogs/ban_window.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/dialogs/error_window.h"
#include "ui/dialogs/full_download_window.h"
#include "ui/dialogs/link_message_box.h"
#include "ui/dialogs/maintenance_window.h"
#include "ui/dialogs/message_box.h"
#include "ui/dialogs/network_error_window.h"
#include "ui/dialogs/speed_alert_window.h"

namespace ui {

namespace {

using theme::Icon;
using enum theme::ButtonStyle;

template <class Box>
void AddMessageBox(const char* suffix, std::function<void(Box&, DialogFrame&)> addMessage) {
  AddDialog<Box>(
      {},
      [addMessage](Box& w, DialogFrame& f) {
        w.m_Background = f.shade().object();
        w.m_TextTitle = f.AddTitle();
        addMessage(w, f);
        w.m_NoButton = f.AddButton("SYSTEM_BUTTON_NO", Secondary, [&w] { w.OnClickNo(); }).button.object();
        w.m_YesButton = f.AddButton("SYSTEM_BUTTON_YES", Primary, [&w] { w.OnClickYes(); }).button.object();
        w.m_CloseButton =
            f.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickClose(); }).button.object();
      },
      suffix);
}

template <class Box>
void AddTextBox(const char* suffix) {
  AddMessageBox<Box>(suffix, [](Box& w, DialogFrame& f) { w.m_TextMessage = f.AddText(); });
}

void AddMessageBoxes() {
  for (const char* suffix : {"", "L", "XL"}) AddTextBox<MessageBox>(suffix);
  AddTextBox<UrgentMessageBox>("");
  const auto addLinks = [](const char* suffix, float mostHeight) {
    AddMessageBox<LinkMessageBox>(suffix, [mostHeight](LinkMessageBox& w, DialogFrame& f) {
      w.m_ContentBase = f.AddColumn(mostHeight);
    });
  };
  addLinks("", 260);
  addLinks("L", 360);
  addLinks("XL", 460);
  addLinks("XXL", 600);
}

// Adds a bar with its numbers above, such as "3 / 120".
DownloadProgress& AddProgress(engine::Object& row) {
  auto& progress = row.Add<DownloadProgress>();
  const auto addNumber = [&](const char* name, const char* text, float middle, float width,
                             engine::TextAnchor anchor) {
    engine::Text& number = theme::AddText(row, name, text, theme::kTextSize, theme::kInk, anchor);
    number.rect().Place({.5f, 1}, {middle, -18}, {width, 36});
    return engine::Ref<engine::Text>(number);
  };
  progress.m_NumberText = addNumber("Number", "", -70, 110, engine::TextAnchor::MiddleRight);
  addNumber("Slash", "/", 0, 20, engine::TextAnchor::MiddleCenter);
  progress.m_DenomText = addNumber("Count", "", 70, 110, engine::TextAnchor::MiddleLeft);
  engine::Slider& bar = theme::AddProgressBar(row, "Bar", theme::kPanelWidth - 2 * theme::kMargin);
  RectOf(bar.object()).SetAnchors({.5f, 0});
  RectOf(bar.object()).SetAnchoredPosition(glm::vec2(0, 12));
  progress.m_Slider = bar;
  return progress;
}

void AddFullDownload() {
  AddDialog<FullDownloadWindow>({}, [](FullDownloadWindow& w, DialogFrame& f) {
    w.m_TitleText = f.AddTitle();
    w.m_MessageText = f.AddText();
    w.m_DownloadProgress = AddProgress(f.AddRow("Progress", 72));
    w.m_NoButton = f.AddButton("SYSTEM_BUTTON_NO", Secondary, [&w] { w.OnClickNo(); }).button.object();
    w.m_YesButton = f.AddButton("SYSTEM_BUTTON_YES", Primary, [&w] { w.OnClickYes(); }).button.object();
    w.m_InterruptionButton =
        f.AddButton("SYSTEM_BUTTON_CANCEL", Secondary, [&w] { w.OnClickInterruption(); }).button.object();
    w.m_CloseButton = f.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickClose(); }).button.object();
  });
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
    w.m_TextErrorCode = f.AddText(0, nullptr, theme::kSmallSize);
    w.m_TextErrorCode->SetColour(theme::kInkSoft);
    f.EndGroup();
    w.m_TextMessageWithoutCode = f.AddText();
    w.m_TextButton = f.AddButton(nullptr, Primary, [&w] { w.OnClickClose(); }).label;
  });
  AddDialog<MaintenanceWindow>({.icon = Icon::Settings}, [](MaintenanceWindow& w, DialogFrame& f) {
    f.AddTitle("SYSTEM_DIALOG_MAINTENANCE");
    w.m_TextMessage = f.AddText();
    f.AddButton("SYSTEM_BUTTON_NEWS", kFurther, [&w] { w.OnClickNews(); });
    f.AddButton("SYSTEM_BUTTON_RETURN_TITLE", Primary, [&w] { w.OnClickReturn(); });
  });
  AddDialog<BanWindow>({.icon = Icon::Lock}, [](BanWindow& w, DialogFrame& f) {
    f.AddTitle("SYSTEM_DIALOG_ATTENTION");
    w.m_TextMessage = f.AddText();
    f.AddButton("SYSTEM_BUTTON_INQUIRY", kBesideLoss, [&w] { w.OnClickInquiry(); });
    w.m_ButtonActionText = f.AddButton(nullptr, Primary, [&w] { w.OnClickAction(); }).label;
  });
}

void AddPlainWindows() {
  AddDialog<ErrorWindow>({}, [](ErrorWindow& w, DialogFrame& f) {
    w.m_GraphicCast = f.shade();
    w.m_TextTitle = f.AddTitle();
    w.m_TextMessage = f.AddText();
    w.m_TextInfo = f.AddText(0, nullptr, theme::kSmallSize);
    w.m_TextInfo->SetColour(theme::kInkSoft);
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
  AddMessageBoxes();
  AddFullDownload();
  AddAutoCloseMessageBox("", theme::kPanelWidth);
  AddAutoCloseMessageBox("S", 340);
  AddNetworkWindows();
  AddPlainWindows();
}

}  // namespace ui
