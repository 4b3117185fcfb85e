#pragma once

#include <optional>

#include "engine/canvas/input_field.h"
#include "engine/scene/catalogue.h"
#include "ui/dialogs/dialog.h"
#include "ui/theme/parts.h"

namespace ui {

struct DialogLook {
  std::optional<theme::Icon> icon{};  // icon above the text
  float width = theme::kPanelWidth;
};

// How a button of a window looks and sounds. Unless it names another sound, a Secondary button sounds like
// the way back, and others like a decision.
struct DialogButton {
  using Sound = SoundSetting::Type;
  constexpr DialogButton(theme::ButtonStyle style)
      : DialogButton(style, style == theme::ButtonStyle::Secondary ? Sound::Cancel : Sound::Decide) {}
  constexpr DialogButton(theme::ButtonStyle style, Sound sound, bool leadsFurther = false)
      : style(style), sound(sound), leadsFurther(leadsFurther) {}
  theme::ButtonStyle style;
  Sound sound;
  bool leadsFurther;
};
// A button that leads further, beside the one that most players want. The Return key presses the other one.
inline constexpr DialogButton kFurther(theme::ButtonStyle::Secondary, SoundSetting::Type::Decide, true);
// A button that leads further, beside one that deletes or replaces something. The Return key presses neither.
inline constexpr DialogButton kBesideLoss(theme::ButtonStyle::Secondary, SoundSetting::Type::Decide);

// Builds a window: its sheet of paper with its animation, and its parts from top to bottom. Its height
// follows the parts.
class DialogFrame {
 public:
  DialogFrame(Dialog& dialog, const DialogLook& look);

  engine::Image& shade() { return shade_; }
  engine::Rect& panel() { return panel_; }

  // With a text id, the text is fixed; otherwise the window sets it. A long text scrolls.
  engine::Text& AddTitle(const char* textId = nullptr);
  engine::Text& AddText(float leastHeight = 0, const char* textId = nullptr, float size = theme::kTextSize);
  engine::InputField& AddInput();
  // Adds a group that can be shown and hidden as a whole. It contains all parts up to EndGroup.
  engine::Object& BeginGroup(const char* name);
  void EndGroup() { column_ = panel_.object(); }
  // Adds an empty column, which the window fills while it is open. Content higher than `mostHeight` scrolls.
  engine::Object& AddColumn(float mostHeight);
  // Adds a row whose parts the window places itself.
  engine::Object& AddRow(const char* name, float height);
  // Adds a button to the row at the bottom, from left to right. Without a text id, the window sets the label.
  theme::LabelledButton AddButton(const char* textId, const DialogButton& look,
                                  std::function<void()> onClick);
  // Adds a button in a separate row, which the window shows and hides.
  theme::LabelledButton AddWideButton(const char* textId, const DialogButton& look,
                                      std::function<void()> onClick);

 private:
  static theme::LabelledButton MakeButton(engine::Object& parent, const char* textId,
                                          const DialogButton& look, std::function<void()> onClick);

  engine::Image& shade_;
  engine::Rect& panel_;
  engine::Ref<engine::Object> column_;   // the column that receives the next part
  engine::Ref<engine::Object> buttons_;  // the row at the bottom
};

// Registers the template of a window. `known` are the arguments of its constructor.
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
// Registers the template of a window. `fill` lists its parts from top to bottom:
//   AddDialog<NiceWindow>({.icon = theme::Icon::Star}, [](NiceWindow& w, DialogFrame& f) {
//     w.m_TextMessage = f.AddText();
//     f.AddButton("SYSTEM_BUTTON_OK", theme::ButtonStyle::Primary, [&w] { w.OnClickOk(); });
//   });
template <class Window>
void AddDialog(const DialogLook& look, std::function<void(Window&, DialogFrame&)> fill,
               const char* suffix = "") {
  AddDialogOf<Window>(look, std::move(fill), suffix);
}
// Registers a window whose constructor takes the game or a part of it.
template <class Window, class Known>
void AddDialog(Known& known, const DialogLook& look, std::function<void(Window&, DialogFrame&)> fill) {
  AddDialogOf<Window>(look, std::move(fill), "", known);
}

}  // namespace ui
