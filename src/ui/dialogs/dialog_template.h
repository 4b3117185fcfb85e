#pragma once

#include <concepts>
#include <optional>

#include "engine/canvas/input_field.h"
#include "ui/dialogs/dialog.h"
#include "ui/theme/parts.h"

namespace App::UI {

// What the template of a window has beyond its standard parts.
struct DialogLook {
  std::optional<Theme::Icon> icon{};  // above the words
  const char* titleId = nullptr;      // words that never change
  const char* textId = nullptr;
  float width = Theme::kPanelWidth;
  float textHeight = 0;  // at least
};

// The sheet of paper of a window and what moves it, filled from the top down. Its height follows its parts.
class DialogFrame {
 public:
  DialogFrame(Dialog& dialog, const DialogLook& look);

  engine::Image& shade() { return m_Shade; }
  engine::Rect& panel() { return m_Panel; }

  engine::Text& AddTitle(const char* textId = nullptr);
  // A long text scrolls.
  engine::Text& AddText(float leastHeight = 0, const char* textId = nullptr, float size = Theme::kTextSize);
  engine::InputField& AddInput();
  // What is added in between belongs to the group, to be shown and hidden with it.
  engine::Object& BeginGroup(const char* name);
  void EndGroup() { m_Column = m_Panel.object(); }
  // From left to right below everything else. Without a text id the window sets the label itself.
  Theme::LabelledButton AddButton(const char* textId, Theme::ButtonStyle style,
                                  std::function<void()> onClick);

 private:
  Dialog& m_Dialog;
  engine::Image& m_Shade;
  engine::Rect& m_Panel;
  engine::Ref<engine::Object> m_Column;  // where the next part goes
};

// Whichever part of the button the field is for.
template <class Part>
void WireButton(engine::Wired<Part>& field, const Theme::LabelledButton& button) {
  if constexpr (std::same_as<Part, engine::Object>) {
    field = button.button.object();
  } else if constexpr (std::same_as<Part, engine::Text>) {
    field = button.label;
  } else {
    field = button.button;
  }
}

// Fills the standard parts of a window by their names, so that the template of most windows is one line:
//   catalogue.AddTemplate("Prefabs/UI/NiceWindow", [](Object& o) { BuildDialog<NiceWindow>(o); });
// `addMore` puts the window's own parts below the title; what it wires itself isn't made again.
template <class Window>
void BuildDialog(engine::Object& object, const DialogLook& look = {},
                 const std::function<void(Window&, DialogFrame&)>& addMore = nullptr) {
  using enum Theme::ButtonStyle;
  Window& w = object.Add<Window>();
  DialogFrame frame(w, look);

  if constexpr (requires { w.m_Background; }) w.m_Background = frame.shade().object();
  if constexpr (requires { w.m_GraphicCast; }) w.m_GraphicCast = frame.shade();
  if constexpr (requires { w.m_TextTitle; }) w.m_TextTitle = frame.AddTitle();
  if (look.titleId != nullptr) frame.AddTitle(look.titleId);
  if (addMore) addMore(w, frame);
  if constexpr (requires { w.m_TextMessage; }) {
    if (!w.m_TextMessage) w.m_TextMessage = frame.AddText(look.textHeight);
  }
  if (look.textId != nullptr) frame.AddText(look.textHeight, look.textId);

  if constexpr (requires { w.OnClickInquiry(); }) {
    frame.AddButton("SYSTEM_BUTTON_INQUIRY", Secondary, [&w] { w.OnClickInquiry(); });
  }
  if constexpr (requires { w.OnClickNews(); }) {
    frame.AddButton("SYSTEM_BUTTON_NEWS", Secondary, [&w] { w.OnClickNews(); });
  }
  if constexpr (requires { w.OnClickNo(); }) {
    const auto button = frame.AddButton("SYSTEM_BUTTON_NO", Secondary, [&w] { w.OnClickNo(); });
    if constexpr (requires { w.m_NoButton; }) WireButton(w.m_NoButton, button);
    if constexpr (requires { w.m_ButtonNo; }) WireButton(w.m_ButtonNo, button);
  }
  if constexpr (requires { w.OnClickYes(); }) {
    const auto button = frame.AddButton("SYSTEM_BUTTON_YES", Primary, [&w] { w.OnClickYes(); });
    if constexpr (requires { w.m_YesButton; }) WireButton(w.m_YesButton, button);
    if constexpr (requires { w.m_ButtonYes; }) WireButton(w.m_ButtonYes, button);
  }
  if constexpr (requires { w.m_CloseButton; }) {
    constexpr bool kOwnLabel = requires { w.m_TextButton; };
    const auto button =
        frame.AddButton(kOwnLabel ? nullptr : "SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickClose(); });
    WireButton(w.m_CloseButton, button);
    if constexpr (kOwnLabel) WireButton(w.m_TextButton, button);
  }
  if constexpr (requires { w.m_OkButton; }) {
    WireButton(w.m_OkButton, frame.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickOk(); }));
  }
  if constexpr (requires { w.m_ButtonOK; }) {
    WireButton(w.m_ButtonOK, frame.AddButton("SYSTEM_BUTTON_OK", Primary, [&w] { w.OnClickOK(); }));
  }
  if constexpr (requires { w.m_ButtonReturn; }) {
    WireButton(w.m_ButtonReturn,
               frame.AddButton("SYSTEM_BUTTON_RETURN_TITLE", Primary, [&w] { w.OnClickReturn(); }));
  }
  if constexpr (requires { w.m_ButtonAction; }) {
    const auto button = frame.AddButton(nullptr, Primary, [&w] { w.OnClickAction(); });
    WireButton(w.m_ButtonAction, button);
    WireButton(w.m_ButtonActionText, button);
  }
}

}  // namespace App::UI
