#include "engine/canvas/input_field.h"

#include <algorithm>

#include "engine/canvas/canvas.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/input_marks.h"
#include "engine/scene/now.h"
#include "engine/unicode/utf8.h"

namespace engine {

namespace {

constexpr double kBlink = .5;  // seconds on, seconds off

Keyboard* CurrentKeyboard() {
  EventSystem* events = EventSystem::Find();
  return events != nullptr ? events->keyboard.get() : nullptr;
}

}  // namespace

// ---- Text

std::string InputField::text() const { return EncodeUtf8(text_); }

void InputField::Set(std::string_view text, bool notify) {
  std::u32string next = DecodeUtf8(text);
  if (characterLimit > 0 && next.size() > static_cast<std::size_t>(characterLimit))
    next.resize(characterLimit);
  hasCut_ = false;
  if (next == text_) return TellWhetherFull();
  text_ = std::move(next);
  caret_ = std::min(caret_, text_.size());
  anchor_ = std::min(anchor_, text_.size());
  Show();
  if (notify) onValueChanged.Raise(this->text());
}

void InputField::Changed() {
  Show();
  onValueChanged.Raise(text());
}

void InputField::Erase(std::size_t from, std::size_t to) {
  if (from == to) return;
  text_.erase(from, to - from);
  caret_ = anchor_ = from;
  hasCut_ = false;
  Changed();
}

void InputField::Insert(std::u32string_view typed) {
  const std::u32string former = text_;
  text_.erase(selectionBegin(), selectionEnd() - selectionBegin());
  caret_ = anchor_ = selectionBegin();
  hasCut_ = false;
  for (char32_t c : typed) {
    if (c == U'\r' || (c == U'\n' && !multiLine) || (c < U' ' && c != U'\n')) continue;
    if (filter) c = filter(text_, caret_, c);
    if (c == 0) continue;
    hasCut_ = characterLimit > 0 && text_.size() >= static_cast<std::size_t>(characterLimit);
    if (hasCut_) break;
    text_.insert(caret_++, 1, c);
  }
  anchor_ = caret_;
  text_ != former ? Changed() : TellWhetherFull();
}

void InputField::TellWhetherFull() {
  const std::size_t length = text_.size() + composing_.size();
  const bool isFull = hasCut_ || (characterLimit > 0 && length > static_cast<std::size_t>(characterLimit));
  const std::size_t full = isFull ? length : 0;
  if (std::exchange(full_, full) != full) onFull.Raise(full);
}

void InputField::SelectText(std::size_t anchor, std::size_t caret) {
  anchor_ = std::min(anchor, text_.size());
  caret_ = std::min(caret, text_.size());
  Show();
}

void InputField::Show() {
  TellWhetherFull();
  if (placeholder) placeholder->SetEnabled(text_.empty() && composing_.empty());
  if (!label) return;
  std::u32string shown = text_;
  shown.insert(caret_, composing_);
  label->SetWrap(multiLine);
  label->SetText(EncodeUtf8(shown));
  Scroll();
  blinkFrom_ = RealTime();
  if (marks_) marks_->SetDirty();
  if (Keyboard* keyboard = focused_ ? CurrentKeyboard() : nullptr) {
    const TextLayout& layout = label->layout();
    const TextLine& line = layout.lines[LineOf(layout, caret_)];
    const Area area = label->rect().area();
    keyboard->StartWriting(label->object().TransformPoint(
        {area.min.x + CaretX(layout, caret_), area.max.y + line.top - line.height, 0}));
  }
}

void InputField::Scroll() {
  const glm::vec2 before = scrolled_;
  scrolled_ = {0, 0};
  if (focused_) {
    const std::size_t at = caret_ + (composing_.empty() ? 0 : composeCaret_);
    scrolled_ = ScrollToCaret(label->layout(), at, label->rect().size(), before);
    scrolled_[multiLine ? 0 : 1] = 0;
  }
  label->rect().SetAnchoredPosition(label->rect().anchoredPosition() + scrolled_ - before);
}

// ---- Editing

void InputField::Focus() {
  if (focused_ || !isUsable()) return;
  Select();
  focused_ = true;
  cancelled_ = false;
  former_ = text_;
  caret_ = anchor_ = text_.size();
  if (label && !marks_) {
    Object& marks = Object::Create("Marks", &label->object());
    marks_ = marks.Add<Marks>();
    marks_->field = *this;
    marks_->SetTakesHits(false);
    marks_->rect().Fill();
  }
  Show();
}

void InputField::EndEdit(bool cancel) {
  if (!focused_) return;
  focused_ = false;
  cancelled_ = cancel;
  shift_ = control_ = false;
  const std::u32string composed = std::exchange(composing_, {});
  if (Keyboard* keyboard = CurrentKeyboard()) keyboard->StopWriting();
  // What the player sees stays, though the input method was still working on it.
  if (!cancel && !composed.empty() && !object().isDestroying()) Insert(composed);
  const bool restored = cancel && text_ != former_;
  if (restored) text_ = former_;
  if (cancel) hasCut_ = false;
  caret_ = anchor_ = text_.size();
  Show();
  if (object().isDestroying()) return;  // with whoever would have listened
  if (restored) onValueChanged.Raise(text());
  onEndEdit.Raise(text());
}

void InputField::OnTyped(const InputEvent& event) {
  if (const auto* key = std::get_if<KeyEvent>(&event)) {
    if (key->key == Key::LeftShift || key->key == Key::RightShift) shift_ = key->down;
    if (key->key == Key::LeftCtrl || key->key == Key::RightCtrl) control_ = key->down;
    if (!key->down) return;
    if (!focused_) {
      if (key->key == Key::Return && !key->repeat) Focus();
    } else if (control_) {
      OnShortcut(key->key);
    } else if (composing_.empty()) {  // else the keys are the input method's
      OnKey(*key);
    }
  } else if (const auto* text = std::get_if<TextEvent>(&event); text != nullptr && focused_) {
    composing_.clear();
    Insert(DecodeUtf8(text->text));
    Show();
  } else if (const auto* compose = std::get_if<ComposeEvent>(&event); compose != nullptr && focused_) {
    if (composing_.empty() && !compose->text.empty()) Erase(selectionBegin(), selectionEnd());
    composing_ = DecodeUtf8(compose->text);
    composeCaret_ = std::clamp(compose->cursor, 0, static_cast<int>(composing_.size()));
    Show();
  }
}

void InputField::OnKey(const KeyEvent& event) {
  const bool selects = caret_ != anchor_;
  switch (event.key) {
    case Key::Escape:
      EndEdit(restores);
      break;
    case Key::Return:
      if (!multiLine) {
        EndEdit();
        return onReturn.Raise();
      }
      Insert(U"\n");
      break;
    case Key::Tab:
      return LeadOn(shift_ ? -1 : 1);
    case Key::Backspace:
      selects ? Erase(selectionBegin(), selectionEnd()) : Erase(caret_ - (caret_ > 0), caret_);
      break;
    case Key::Delete:
      selects ? Erase(selectionBegin(), selectionEnd()) : Erase(caret_, std::min(caret_ + 1, text_.size()));
      break;
    case Key::Left:
      MoveCaret(selects && !shift_ ? selectionBegin() : caret_ - (caret_ > 0));
      break;
    case Key::Right:
      MoveCaret(selects && !shift_ ? selectionEnd() : caret_ + 1);
      break;
    case Key::Up:
      MoveCaret(LineAway(-1));
      break;
    case Key::Down:
      MoveCaret(LineAway(1));
      break;
    case Key::Home:
      MoveCaret(0);
      break;
    case Key::End:
      MoveCaret(text_.size());
      break;
    default:
      break;
  }
}

void InputField::OnShortcut(Key key) {
  Keyboard* keyboard = CurrentKeyboard();
  if (key == Key::A) SelectText(0, text_.size());
  if (keyboard == nullptr) return;
  if (key == Key::V) Insert(DecodeUtf8(keyboard->clipboard()));
  if ((key == Key::C || key == Key::X) && caret_ != anchor_) {
    keyboard->SetClipboard(EncodeUtf8(text_.substr(selectionBegin(), selectionEnd() - selectionBegin())));
    if (key == Key::X) Erase(selectionBegin(), selectionEnd());
  }
}

// Round all that a tap could reach, in the order of the page.
void InputField::LeadOn(int fields) {
  const Canvas* canvas = RectOf(object()).canvas();
  EventSystem* events = EventSystem::Find();
  if (canvas == nullptr || events == nullptr) return;
  std::vector<InputField*> all = canvas->root().object().GetAllInChildren<InputField>();
  std::erase_if(all, [&](const InputField* field) {
    return field != this && !(field->isUsable() && events->IsWithinReach(field->object()));
  });
  const auto here = std::ranges::find(all, this) - all.begin();
  InputField& next = *all[(here + fields + all.size()) % all.size()];
  if (&next == this) return;
  const bool shift = shift_;  // is still held
  next.Focus();
  next.shift_ = shift;
}

std::size_t InputField::LineAway(int lines) const {
  if (!label) return caret_;
  const TextLayout& layout = label->layout();
  const int to = static_cast<int>(LineOf(layout, caret_)) + lines;
  if (to < 0) return 0;
  if (to >= static_cast<int>(layout.lines.size())) return text_.size();
  return CharacterNear(layout, to, CaretX(layout, caret_));
}

// ---- Pointer and hooks

std::size_t InputField::CharacterAt(const PointerEvent& event) const {
  const auto local =
      label ? label->rect().ScreenToLocal(event.position, event.pressCamera.get()) : std::nullopt;
  if (!local) return text_.size();
  const Area area = label->rect().area();
  const TextLayout& layout = label->layout();
  std::size_t line = 0;
  while (line + 1 < layout.lines.size() && local->y - area.max.y < layout.lines[line + 1].top) ++line;
  return CharacterNear(layout, line, local->x - area.min.x);
}

void InputField::OnPointerDown(PointerEvent& event) {
  Selectable::OnPointerDown(event);
  if (focused_ && composing_.empty()) SelectText(CharacterAt(event), CharacterAt(event));
}

void InputField::OnPointerClick(PointerEvent& event) {
  if (event.isPrimary()) Focus();
}

void InputField::OnDrag(PointerEvent& event) {
  if (focused_ && composing_.empty()) SelectText(anchor_, CharacterAt(event));
}

void InputField::OnDeselect() {
  Selectable::OnDeselect();
  EndEdit();
}

void InputField::OnCreate() {
  Selectable::OnCreate();
  if (!label) return;
  label->SetRichText(false);
  if (text_.empty()) text_ = DecodeUtf8(label->text());
}

void InputField::OnEnable() {
  Selectable::OnEnable();
  Show();
}

void InputField::OnDisable() {
  EndEdit();
  Selectable::OnDisable();
}

void InputField::OnLateUpdate() {
  if (!marks_) return;
  const double since = RealTime() - blinkFrom_;
  const bool seen = focused_ && static_cast<long>(since / kBlink) % 2 == 0;
  if (std::exchange(marks_->caretSeen, seen) != seen) marks_->SetDirty();
}

}  // namespace engine
