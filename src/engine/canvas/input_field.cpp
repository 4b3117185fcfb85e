#include "engine/canvas/input_field.h"

#include <algorithm>

#include "engine/canvas/canvas.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/input_marks.h"
#include "engine/scene/now.h"
#include "engine/text/caret_steps.h"
#include "engine/unicode/utf8.h"

namespace engine {

namespace {

constexpr double kBlink = .5;  // seconds that the caret is visible, and then hidden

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
  caret_ = {std::min(caret_.at, text_.size())};
  anchor_ = std::min(anchor_, text_.size());
  done_.clear();
  undone_.clear();
  Show();
  if (notify) onValueChanged.Raise(this->text());
}

void InputField::Changed(Version before) {
  done_.push_back(std::move(before));
  undone_.clear();
  Show();
  if (!object().isDestroying()) onValueChanged.Raise(text());
}

void InputField::GoBack(std::vector<Version>& from, std::vector<Version>& to) {
  if (from.empty()) return;
  Version version = std::move(from.back());
  from.pop_back();
  to.push_back({std::exchange(text_, std::move(version.text)), caret_.at});
  caret_ = {anchor_ = version.caret};
  hasCut_ = false;
  Show();
  onValueChanged.Raise(text());
}

void InputField::Erase(std::size_t from, std::size_t to) {
  if (from == to) return;
  Version before{text_, caret_.at};
  text_.erase(from, to - from);
  caret_ = {anchor_ = from};
  hasCut_ = false;
  Changed(std::move(before));
}

void InputField::Insert(std::u32string_view typed) {
  Version before{text_, caret_.at};
  const bool selects = caret_.at != anchor_;
  text_.erase(selectionBegin(), selectionEnd() - selectionBegin());
  caret_ = {anchor_ = selectionBegin()};
  hasCut_ = false;
  for (char32_t c : typed) {
    if (c == U'\r' || (c == U'\n' && !multiLine) || (c < U' ' && c != U'\n')) continue;
    if (filter) c = filter(text_, caret_.at, c);
    if (c == 0) continue;
    hasCut_ = characterLimit > 0 && text_.size() >= static_cast<std::size_t>(characterLimit);
    if (hasCut_) break;
    text_.insert(caret_.at++, 1, c);
  }
  anchor_ = caret_.at;
  if (text_ == before.text) return TellWhetherFull();
  // When letters are typed one by one, undo still removes a whole word. An input method inserts whole words
  // anyway.
  const bool isLetter = typed.size() == 1 && typed[0] > U' ' && typed[0] < U'\u3000';
  if (isLetter && !selects && !done_.empty() && done_.back().typedTo == before.caret) {
    before = std::move(done_.back());
    done_.pop_back();
  }
  if (isLetter) before.typedTo = caret_.at;
  Changed(std::move(before));
}

void InputField::TellWhetherFull() {
  const std::size_t length = text_.size() + composing_.size();
  const bool isFull = hasCut_ || (characterLimit > 0 && length > static_cast<std::size_t>(characterLimit));
  const std::size_t full = isFull ? length : 0;
  if (std::exchange(full_, full) != full && !object().isDestroying()) onFull.Raise(full);
}

void InputField::PlaceCaret(std::size_t anchor, Caret caret) {
  const auto mayStand = [this](std::size_t place) {
    place = std::min(place, text_.size());
    return CaretMayStandAt(text_, place) ? place : CaretStepBack(text_, place);
  };
  anchor_ = mayStand(anchor);
  caret_ = {mayStand(caret.at), caret.endsLine};
  Show();
}

Caret InputField::shownCaret() const {
  return composing_.empty() ? caret_ : Caret{caret_.at + composeCaret_};
}

void InputField::Show() {
  TellWhetherFull();
  if (placeholder) placeholder->SetEnabled(text_.empty() && composing_.empty());
  if (!label) return;
  std::u32string shown = text_;
  shown.insert(caret_.at, composing_);
  label->SetWrap(multiLine);
  label->SetText(EncodeUtf8(shown));
  Scroll();
  blinkFrom_ = RealTime();
  if (marks_) marks_->SetDirty();
  if (Keyboard* keyboard = typing_ ? CurrentKeyboard() : nullptr) {
    // Tells the input method where the word that it is converting stands, or otherwise all unfinished text.
    const TextLayout& layout = label->layout();
    const Caret begin =
        composing_.empty() ? caret_ : Caret{caret_.at + (convertedLength_ > 0) * composeCaret_};
    const Caret end = composing_.empty() ? caret_ : Caret{shownCaret().at + convertedLength_, true};
    const TextLine& first = layout.lines[LineOf(layout, begin)];
    const TextLine& last = layout.lines[std::max(LineOf(layout, begin), LineOf(layout, end))];
    const Area area = label->rect().area();
    const glm::vec3 low = label->object().TransformPoint(
        {area.min.x + CaretX(layout, begin), area.max.y + last.top - last.height, 0});
    const glm::vec3 high = label->object().TransformPoint({area.min.x, area.max.y + first.top, 0});
    keyboard->StartWriting(low, high.y - low.y);
  }
}

void InputField::Scroll() {
  glm::vec2 place(0);
  if (focused_) {
    place = ScrollToCaret(label->layout(), shownCaret(), label->rect().size(), scrolled_);
    place[multiLine ? 0 : 1] = 0;
  }
  ScrollTo(place);
}

void InputField::ScrollTo(glm::vec2 place) {
  const glm::vec2 before = std::exchange(scrolled_, place);
  label->rect().SetAnchoredPosition(label->rect().anchoredPosition() + place - before);
  if (selection_) selection_->SetDirty();
}

// ---- Editing

void InputField::Focus(std::size_t anchor, Caret caret) {
  if (!isUsable()) return;
  Select();
  typing_ = true;
  if (std::exchange(focused_, true)) return Show();
  cancelled_ = false;
  former_ = text_;
  anchor_ = anchor;
  caret_ = caret;
  if (label && !marks_) {
    const auto add = [&](const char* name, Object& parent, Graphic::Role role) -> Marks& {
      Marks& marks = Object::Create(name, &parent).Add<Marks>();
      marks.field = *this;
      marks.role = role;
      marks.SetTakesHits(false);
      marks.rect().Fill();
      return marks;
    };
    marks_ = add("Marks", label->object(), Graphic::Role::Ink);
    selection_ = add("Selection", *label->object().parent(), Graphic::Role::Ground);
    selection_->object().SetSiblingIndex(label->object().siblingIndex());
  }
  Show();
}

// Leaves the keyboard to others. Unfinished text of an input method is kept, because the player sees it in
// the field. That also happens while the field is being destroyed, as others may still read its text.
void InputField::StopTyping() {
  if (!std::exchange(typing_, false)) return;
  shift_ = control_ = breaksLines_ = false;
  convertedLength_ = 0;
  if (const std::u32string composed = std::exchange(composing_, {}); !composed.empty()) Insert(composed);
  if (Keyboard* keyboard = CurrentKeyboard()) keyboard->StopWriting();
}

void InputField::EndEdit(bool cancel) {
  if (!focused_) return;
  focused_ = false;
  cancelled_ = cancel;
  if (cancel) composing_.clear();
  StopTyping();
  const bool restored = cancel && text_ != former_;
  if (restored) {
    done_.push_back({std::exchange(text_, former_), caret_.at});
    undone_.clear();
    caret_ = {anchor_ = text_.size()};
  }
  if (cancel) hasCut_ = false;
  Show();
  if (object().isDestroying()) return;  // the listeners may be destroyed already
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
    } else if (composing_.empty()) {  // while text is unfinished, the input method handles the keys
      if (control_) {
        OnShortcut(key->key);
      } else {
        OnKey(*key);
      }
    }
  } else if (const auto* text = std::get_if<TextEvent>(&event); text != nullptr && focused_) {
    composing_.clear();
    convertedLength_ = 0;
    Insert(DecodeUtf8(text->text));
    Show();
  } else if (const auto* compose = std::get_if<ComposeEvent>(&event); compose != nullptr && focused_) {
    if (composing_.empty() && !compose->text.empty()) Erase(selectionBegin(), selectionEnd());
    composing_ = DecodeUtf8(compose->text);
    const int length = composing_.size();
    composeCaret_ = std::clamp(compose->cursor, 0, length);
    convertedLength_ = std::clamp(compose->length, 0, length - static_cast<int>(composeCaret_));
    Show();
  }
}

void InputField::OnKey(const KeyEvent& event) {
  const bool selects = caret_.at != anchor_;
  switch (event.key) {
    case Key::Return:
      if (event.repeat && !breaksLines_) break;  // the key is still held from what it did before
      breaksLines_ = multiLine;
      if (multiLine) {
        Insert(U"\n");
        break;
      }
      if (FieldsOfPage().back() != this) return LeadOn(1);
      EndEdit();
      return onReturn.Raise();
    case Key::Tab:
      return LeadOn(shift_ ? -1 : 1);
    case Key::Backspace:
      selects ? Erase(selectionBegin(), selectionEnd()) : Erase(CaretStepBack(text_, caret_.at), caret_.at);
      break;
    case Key::Delete:
      selects ? Erase(selectionBegin(), selectionEnd()) : Erase(caret_.at, CaretStepOn(text_, caret_.at));
      break;
    case Key::Left:
      MoveCaret({selects && !shift_ ? selectionBegin() : CaretStepBack(text_, caret_.at)});
      break;
    case Key::Right:
      MoveCaret({selects && !shift_ ? selectionEnd() : CaretStepOn(text_, caret_.at)});
      break;
    case Key::Up:
      MoveCaret(LineAway(-1));
      break;
    case Key::Down:
      MoveCaret(LineAway(1));
      break;
    case Key::Home:
      if (label) MoveCaret({label->layout().lines[LineOf(label->layout(), caret_)].first});
      break;
    case Key::End:
      if (label) MoveCaret(EndOfLine(label->layout(), LineOf(label->layout(), caret_)));
      break;
    default:
      break;
  }
}

void InputField::OnShortcut(Key key) {
  Keyboard* keyboard = CurrentKeyboard();
  if (key == Key::A) SelectText(0, text_.size());
  if (key == Key::Z && shift_) GoBack(undone_, done_);
  if (key == Key::Z && !shift_) GoBack(done_, undone_);
  if (key == Key::Left) MoveCaret({CaretWordBack(text_, caret_.at)});
  if (key == Key::Right) MoveCaret({CaretWordOn(text_, caret_.at)});
  if (key == Key::Home) MoveCaret({0});
  if (key == Key::End) MoveCaret({text_.size()});
  if (keyboard == nullptr) return;
  if (key == Key::V) Insert(DecodeUtf8(keyboard->clipboard()));
  if ((key == Key::C || key == Key::X) && caret_.at != anchor_) {
    keyboard->SetClipboard(EncodeUtf8(text_.substr(selectionBegin(), selectionEnd() - selectionBegin())));
    if (key == Key::X) Erase(selectionBegin(), selectionEnd());
  }
}

// Returns this field and all others that a tap could reach, in the order of the page.
std::vector<InputField*> InputField::FieldsOfPage() {
  const Canvas* canvas = RectOf(object()).canvas();
  EventSystem* events = EventSystem::Find();
  if (canvas == nullptr || events == nullptr) return {this};
  std::vector<InputField*> all = canvas->root().object().GetAllInChildren<InputField>();
  std::erase_if(all, [&](const InputField* field) {
    return field != this && !(field->isUsable() && events->IsWithinReach(field->object()));
  });
  return all;
}

void InputField::LeadOn(int fields) {
  const std::vector<InputField*> all = FieldsOfPage();
  const auto here = std::ranges::find(all, this) - all.begin();
  InputField& next = *all[(here + fields + all.size()) % all.size()];
  if (&next == this) return;
  const bool shift = shift_;  // the next field doesn't know yet that Shift is held
  next.Focus();
  next.shift_ = shift;
}

Caret InputField::LineAway(int lines) const {
  if (!label) return caret_;
  const TextLayout& layout = label->layout();
  const int to = static_cast<int>(LineOf(layout, caret_)) + lines;
  if (to < 0) return {0};
  if (to >= static_cast<int>(layout.lines.size())) return {text_.size()};
  return CaretNear(layout, to, CaretX(layout, caret_));
}

// ---- Pointer and hooks

glm::vec2 InputField::PlaceOnLabel(const PointerEvent& event) const {
  const Area area = label->rect().area();
  const auto local = label->rect().ScreenToLocal(event.position);
  return local ? *local - glm::vec2(area.min.x, area.max.y) : glm::vec2(0);
}

Caret InputField::CaretAt(const PointerEvent& event) const {
  if (!label) return {text_.size()};
  const glm::vec2 place = PlaceOnLabel(event);
  const TextLayout& layout = label->layout();
  std::size_t line = 0;
  while (line + 1 < layout.lines.size() && place.y < layout.lines[line + 1].top) ++line;
  return CaretNear(layout, line, place.x);
}

void InputField::OnPointerDown(PointerEvent& event) {
  Selectable::OnPointerDown(event);
  const bool isSecond = RealTime() - pressedAt_ < EventSystem::kHaste &&
                        glm::distance(event.position, pressedOn_) < EventSystem::kDragThreshold;
  pressedAt_ = RealTime();
  pressedOn_ = event.position;
  if (!event.isPrimary() || !event.clicks || !composing_.empty()) return;
  const Caret caret = CaretAt(event);
  Focus(caret.at, caret);
  if (!focused_) return;
  MoveCaret(caret);
  if (!isSecond || !label || text_.empty()) return;
  const bool isOnLeft = caret.at > 0 && PlaceOnLabel(event).x < CaretX(label->layout(), caret);
  const Word word = WordAt(text_, std::min(caret.at - isOnLeft, text_.size() - 1));
  SelectText(word.begin, word.end);
}

bool InputField::TakesWheel() const {
  return multiLine && label && LowestScroll(label->layout(), label->rect().size()) > 0;
}

void InputField::OnWheel(PointerEvent& event) {
  constexpr float kLines = 2;  // lines per notch of the wheel
  const TextLayout& layout = label->layout();
  const float way = event.wheel.y * kLines * layout.lines.front().height;
  ScrollTo({0, std::clamp(scrolled_.y - way, 0.f, LowestScroll(layout, label->rect().size()))});
}

void InputField::OnDrag(PointerEvent& event) {
  if (focused_ && composing_.empty()) PlaceCaret(anchor_, CaretAt(event));
}

// Whether another canvas covers the field, such as that of the windows in front of a page.
bool InputField::IsCovered() const {
  const EventSystem* events = EventSystem::Find();
  const Rect& rect = RectOf(object());
  const auto corners = rect.corners();
  const auto hit = events != nullptr ? events->HitAt((corners[0] + corners[2]) / 2.f) : std::nullopt;
  return hit && hit->onCanvas && &RectOf(*hit->object).canvas()->root() != &rect.canvas()->root();
}

void InputField::OnDeselect() {
  Selectable::OnDeselect();
  IsCovered() ? StopTyping() : EndEdit();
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
  const bool seen = typing_ && static_cast<long>(since / kBlink) % 2 == 0;
  if (std::exchange(marks_->caretSeen, seen) != seen) marks_->SetDirty();
}

}  // namespace engine
