#pragma once

#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "engine/canvas/text_input.h"

namespace engine {

// One or more lines of typed text, through an input method where there is one. Editing begins with a tap and
// ends with Enter (on one line), Escape, or a tap elsewhere. Escape brings the former text back.
class InputField : public Selectable,
                   public ClickHandler,
                   public SubmitHandler,
                   public DragHandler,
                   public TextReceiver {
 public:
  Ref<Text> label;
  Ref<Graphic> placeholder;  // seen while there is no text
  Event<const std::string&> onValueChanged;
  Event<const std::string&> onEndEdit;  // wasCancelled tells how it ended
  // What a character typed at this place becomes; 0 drops it.
  std::function<char32_t(const std::u32string& text, std::size_t position, char32_t typed)> filter;
  int characterLimit = 0;  // in code points; 0 for none
  bool multiLine = false;
  Colour caretColour{.2f, .2f, .2f, 1};
  Colour selectionColour{.66f, .81f, 1, .75f};

  std::string text() const;
  void Set(std::string_view text) { Set(text, true); }  // cut to the limit; not filtered
  void SetSilently(std::string_view text) { Set(text, false); }

  bool isFocused() const { return focused_; }
  bool wasCancelled() const { return cancelled_; }
  void Focus();
  void EndEdit(bool cancel = false);
  // The text an input method is working on; shown, but not part of text() yet.
  const std::u32string& composing() const { return composing_; }
  std::size_t caret() const { return caret_; }

  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerClick(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;
  void OnDeselect() override;
  void OnSubmit() override { Focus(); }
  void OnText(const TextSample& sample) override;

 private:
  void Set(std::string_view text, bool notify);
  void Insert(std::u32string_view typed);
  void Erase(std::size_t from, std::size_t to);
  bool EraseSelection();
  void MoveCaret(std::size_t to, bool select);
  void OnKey(TextSample::Key key, bool shift);
  std::u32string Selection() const;
  std::size_t CharacterAt(glm::vec2 local) const;
  void Show();
  void Changed();
  void PlaceMarks();

  std::u32string text_, former_, composing_;
  std::size_t caret_ = 0, anchor_ = 0;  // between them lies the selection
  std::size_t composeCaret_ = 0;
  bool focused_ = false, cancelled_ = false;
  Ref<Graphic> caretMark_, selectionMark_;
};

}  // namespace engine
