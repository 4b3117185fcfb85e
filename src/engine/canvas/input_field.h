#pragma once

#include "engine/canvas/caret.h"
#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "engine/canvas/text_input.h"

namespace engine {

// One or more lines of typed text, through an input method where there is one. Editing begins with a press,
// where that meets the text, and ends with a press elsewhere. Tab leads on to the next field, with Shift
// back; Return does so from a single line, and ends the last one. Escape is for whoever shows the field.
// While the label has no room for all of the text, it moves with the caret, and several lines with the wheel.
class InputField : public Selectable,
                   public ClickHandler,
                   public WheelHandler,
                   public SubmitHandler,
                   public DragHandler,
                   public TextReceiver {
 public:
  Ref<Text> label;
  Ref<Graphic> placeholder;  // seen while there is no text
  Event<const std::string&> onValueChanged;
  Event<const std::string&> onEndEdit;  // wasCancelled tells how it ended
  Event<> onReturn;                     // after onEndEdit, where that key has ended it
  // Something that was written finds no room below the limit, or won't once it is composed: how many
  // characters there are with it. 0 when all has room again.
  Event<std::size_t> onFull;
  // What a character typed at this place becomes; 0 drops it.
  std::function<char32_t(std::u32string_view text, std::size_t position, char32_t typed)> filter;
  int characterLimit = 0;  // in code points; 0 for none
  bool multiLine = false;
  Colour caretColour{.2f, .2f, .2f, 1};
  Colour selectionColour{.4f, .6f, 1, .4f};

  std::string text() const;
  void Set(std::string_view text) { Set(text, true); }  // cut to the limit, not filtered
  void SetSilently(std::string_view text) { Set(text, false); }

  bool isFocused() const { return focused_; }
  bool wasCancelled() const { return cancelled_; }
  void Focus() { Focus({text_.size()}); }
  void EndEdit(bool cancel = false);  // which brings the former text back

  // In code points. Between caret and anchor lies the selection.
  std::size_t caret() const { return caret_.at; }
  std::size_t anchor() const { return anchor_; }
  void SelectText(std::size_t anchor, std::size_t caret) { PlaceCaret(anchor, {caret}); }

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerClick(PointerEvent&) override {}  // nobody else's
  bool TakesWheel() const override;
  void OnWheel(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;
  void OnDeselect() override;
  void OnSubmit() override { Focus(); }
  void OnTyped(const InputEvent& event) override;

 private:
  class Marks;
  struct Version {
    std::u32string text;
    std::size_t caret = 0;
    std::size_t typedTo = std::u32string::npos;  // the caret behind the letter that has changed it
  };

  void Focus(Caret caret);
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
  glm::vec2 PlaceOnLabel(const PointerEvent& event) const;  // from its upper left corner
  Caret CaretAt(const PointerEvent& event) const;
  Caret shownCaret() const;  // in the label's text
  std::size_t selectionBegin() const { return std::min(caret_.at, anchor_); }
  std::size_t selectionEnd() const { return std::max(caret_.at, anchor_); }
  void Show();
  void TellWhetherFull();
  void Scroll();
  void ScrollTo(glm::vec2 place);
  void Changed(Version before);
  void GoBack(std::vector<Version>& from, std::vector<Version>& to);

  std::u32string text_, former_;
  std::u32string composing_;  // in an input method: shown at the caret, not part of the text yet
  Caret caret_;
  std::size_t anchor_ = 0;
  std::size_t composeCaret_ = 0, convertedLength_ = 0;
  std::vector<Version> undone_, done_;  // the latest last
  glm::vec2 scrolled_{0};               // so far the label has moved
  bool focused_ = false, cancelled_ = false;
  bool shift_ = false, control_ = false;
  bool hasCut_ = false;   // the last that was written
  std::size_t full_ = 0;  // as it was told last
  double blinkFrom_ = 0;
  double pressedAt_ = -1;
  glm::vec2 pressedOn_{0};
  Ref<Marks> marks_;
};

}  // namespace engine
