#pragma once

#include <optional>

#include "engine/canvas/input_field.h"
#include "engine/scene/catalogue.h"
#include "ui/dialogs/dialog.h"
#include "ui/theme/parts.h"

namespace ui {

struct DialogLook {
  std::optional<theme::Icon> icon{};  // above the words
  float width = theme::kPanelWidth;
};

// The sheet of paper of a window and what moves it, filled from the top down. Its height follows its parts.
class DialogFrame {
 public:
  DialogFrame(Dialog& dialog, const DialogLook& look);

  engine::Image& shade() { return shade_; }
  engine::Rect& panel() { return panel_; }

  // With a text id the words never change; else the window sets them. A long text scrolls.
  engine::Text& AddTitle(const char* textId = nullptr);
  engine::Text& AddText(float leastHeight = 0, const char* textId = nullptr, float size = theme::kTextSize);
  engine::InputField& AddInput();
  // What is added in between belongs to the group, to be shown and hidden with it.
  engine::Object& BeginGroup(const char* name);
  void EndGroup() { column_ = panel_.object(); }
  // A column that the window fills while it is open. It scrolls where it gets longer than that.
  engine::Object& AddColumn(float mostHeight);
  // A row for parts that the window places itself.
  engine::Object& AddRow(const char* name, float height);
  // From left to right below everything else. Without a text id the window sets the label itself.
  theme::LabelledButton AddButton(const char* textId, theme::ButtonStyle style,
                                  std::function<void()> onClick);
  // A button in a row of its own, which the window shows and hides.
  theme::LabelledButton AddWideButton(const char* textId, theme::ButtonStyle style,
                                      std::function<void()> onClick);

 private:
  static theme::LabelledButton MakeButton(engine::Object& parent, const char* textId,
                                          theme::ButtonStyle style, std::function<void()> onClick);

  engine::Image& shade_;
  engine::Rect& panel_;
  engine::Ref<engine::Object> column_;   // where the next part goes
  engine::Ref<engine::Object> buttons_;  // the row of those beside each other
};

// What AddDialog does, with all that the constructor of the window takes.
template <class Window, class... Known>
void AddDialogOf(const DialogLook& look, std::function<void(Window&, DialogFrame&)> fill, const char* suffix,
                 Known&... known) {
  engine::Catalogue::Current().AddTemplate(std::string("Prefabs/UI/") + Window::kKind.name + suffix,
                                           [look, fill = std::move(fill), &known...](engine::Object& object) {
                                             Window& window = object.Add<Window>(known...);
                                             DialogFrame frame(window, look);
                                             fill(window, frame);
                                           });
}
// Puts the template of a window into the catalogue. `fill` lists its parts from the top down:
//   AddDialog<NiceWindow>({.icon = theme::Icon::Star}, [](NiceWindow& w, DialogFrame& f) {
//     w.m_TextMessage = f.AddText();
//     f.AddButton("SYSTEM_BUTTON_OK", theme::ButtonStyle::Primary, [&w] { w.OnClickOk(); });
//   });
template <class Window>
void AddDialog(const DialogLook& look, std::function<void(Window&, DialogFrame&)> fill,
               const char* suffix = "") {
  AddDialogOf<Window>(look, std::move(fill), suffix);
}
// Adds a window that knows the game, or a part of it: its constructor gets that.
template <class Window, class Known>
void AddDialog(Known& known, const DialogLook& look, std::function<void(Window&, DialogFrame&)> fill) {
  AddDialogOf<Window>(look, std::move(fill), "", known);
}

}  // namespace ui
