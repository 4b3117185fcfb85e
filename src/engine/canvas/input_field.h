#pragma once

#include "engine/canvas/caret.h"
#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "engine/canvas/text_input.h"

namespace engine {

// A text field with one or more lines, which supports input methods. Editing begins with a press on the text,
// and ends with a press elsewhere. A window over the page only interrupts it, until GoOn. Tab leads to the
// next field, and with Shift to the previous one. Return in a single line also leads to the next field, and
// ends editing in the last one. Escape is left to the code that shows the field. If the text is longer than
// the label, it scrolls with the caret, and several lines also with the wheel.
class InputField : public Selectable,
                   public ClickHandler,
                   public WheelHandler,
                   public DragHandler,
                   public TextReceiver {
 public:
  Ref<Text> label;
  Ref<Graphic> placeholder;  // visible while there is no text
  Event<const std::string&> onValueChanged;
  Event<const std::string&> onEndEdit;  // wasCancelled tells how the editing ended
  Event<> onReturn;                     // raised after onEndEdit, if Return has ended the editing
  // Raised when text exceeds characterLimit: it was cut off, or will be once an input method has finished it.
  // The argument is the number of characters, including unfinished ones; 0 when everything fits again.
  Event<std::size_t> onFull;
  // Returns what a typed character becomes at a position of the text; 0 drops it.
  std::function<char32_t(std::u32string_view text, std::size_t position, char32_t typed)> filter;
  int characterLimit = 0;  // most code points; 0: no limit
  bool multiLine = false;
  Colour caretColour{.2f, .2f, .2f, 1};
  Colour selectionColour{.73f, .86f, .9f, 1};

  std::string text() const;
  void Set(std::string_view text) { Set(text, true); }  // cuts the text to the limit, but doesn't filter it
  void SetSilently(std::string_view text) { Set(text, false); }

  bool isFocused() const { return focused_; }
  bool wasCancelled() const { return cancelled_; }
  void Focus() { Focus(text_.size(), {text_.size()}); }
  void GoOn() { Focus(anchor_, caret_); }  // as Focus, but where the player was writing
  void EndEdit(bool cancel = false);       // cancelling restores the former text

  // Positions are in code points. The selection lies between anchor and caret.
  std::size_t caret() const { return caret_.at; }
  std::size_t anchor() const { return anchor_; }
  void SelectText(std::size_t anchor, std::size_t caret) { PlaceCaret(anchor, {caret}); }

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerClick(PointerEvent&) override {}  // without this, a parent would get the click
  bool TakesWheel() const override;
  void OnWheel(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;
  void OnDeselect() override;
  void OnTyped(const InputEvent& event) override;

 private:
  class Marks;
  struct Version {
    std::u32string text;
    std::size_t caret = 0;
    std::size_t typedTo = std::u32string::npos;  // caret after the typed letter; npos: any other change
  };

  void Focus(std::size_t anchor, Caret caret);
  void StopTyping();
  bool IsCovered() const;
  void Set(std::string_view text, bool notify);
  void Insert(std::u32string_view typed);
  void Erase(std::size_t from, std::size_t to);
  void OnKey(const KeyEvent& event);
  void OnShortcut(Key key);
  std::vector<InputField*> FieldsOfPage();
  void LeadOn(int fields);
  void PlaceCaret(std::size_t anchor, Caret caret);
  void MoveCaret(Caret to) { PlaceCaret(shift_ ? anchor_ : to.at, to); }
  Caret LineAway(int lines) const;
  glm::vec2 PlaceOnLabel(const PointerEvent& event) const;  // relative to the label's upper left corner
  Caret CaretAt(const PointerEvent& event) const;
  Caret shownCaret() const;  // caret in the label's text, which includes unfinished text
  std::size_t selectionBegin() const { return std::min(caret_.at, anchor_); }
  std::size_t selectionEnd() const { return std::max(caret_.at, anchor_); }
  void Show();
  void TellWhetherFull();
  void Scroll();
  void ScrollTo(glm::vec2 place);
  void Changed(Version before);
  void GoBack(std::vector<Version>& from, std::vector<Version>& to);

  std::u32string text_, former_;
  std::u32string composing_;  // unfinished text of an input method: shown at the caret, not in text_ yet
  Caret caret_;
  std::size_t anchor_ = 0;
  std::size_t composeCaret_ = 0, convertedLength_ = 0;
  std::vector<Version> undone_, done_;  // latest version last
  glm::vec2 scrolled_{0};               // how far the label is scrolled
  bool focused_ = false;                // the player is editing the text, perhaps interrupted by a window
  bool typing_ = false;                 // the field has the keyboard
  bool cancelled_ = false;
  bool shift_ = false, control_ = false;
  bool breaksLines_ = false;  // the last Return key was pressed here, and has broken a line
  bool hasCut_ = false;       // the last typed text was cut off at the limit
  std::size_t full_ = 0;      // last value given to onFull
  double blinkFrom_ = 0;
  double pressedAt_ = -1;
  glm::vec2 pressedOn_{0};
  Ref<Marks> selection_, marks_;  // behind the label, and on it
};

}  // namespace engine
