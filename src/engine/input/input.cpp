#include "engine/input/input.h"

#include <algorithm>
#include <stdexcept>

#include "engine/scene/engine.h"

namespace engine {

namespace {

Input* current = nullptr;

// Source ids of the two fingers that wheel and Ctrl+drag simulate.
constexpr std::int64_t kPair[2] = {-2, -3};

bool Contains(const std::vector<Key>& keys, Key key) { return std::ranges::find(keys, key) != keys.end(); }

}  // namespace

Input::Input(Engine& engine)
    : sampling_(engine.At(Moment::Input, [this, &engine] { Sample(engine.clock().unscaledDelta); })) {
  current = this;
  SetScreen({});
}

Input::~Input() {
  if (current == this) current = nullptr;
}

Input& Input::Current() {
  if (current == nullptr) throw std::logic_error("no input");
  return *current;
}

void Input::SetScreen(const Screen& screen) {
  screen_ = screen;
  // Some displays report no size at all.
  if (!(screen_.pixelsPerCentimetre > 0)) screen_.pixelsPerCentimetre = Screen().pixelsPerCentimetre;
  pair_.SetPixelsPerCentimetre(screen_.pixelsPerCentimetre);
}

void Input::SetMultiTouch(bool on) {
  multiTouch_ = on;
  if (!on) pair_.LetGo();
}

bool Input::CanvasCovers(glm::vec2 position) const { return canvasCovers_ && canvasCovers_(position); }

bool Input::Pressed(Key key) const { return Contains(pressed_, key); }
bool Input::Held(Key key) const { return Contains(held_, key); }
bool Input::Released(Key key) const { return Contains(released_, key); }

glm::vec2 Input::arrows() const {
  if (writing_) return {0, 0};
  return {Held(Key::Right) - Held(Key::Left), Held(Key::Up) - Held(Key::Down)};
}

Finger* Input::Find(std::int64_t source) {
  const auto found = std::ranges::find(fingers_, source, &Finger::source);
  return found != fingers_.end() ? &*found : nullptr;
}

void Input::Sample(float seconds) {
  events_.clear();
  pressed_.clear();
  released_.clear();
  wheel_ = 0;
  std::erase_if(fingers_, [](const Finger& f) { return f.phase == Finger::Ended; });
  for (Finger& f : fingers_) {
    f.previous = f.position;
    f.phase = Finger::Stationary;
    f.seconds += seconds;
  }

  while (!queue_.empty() && Take(queue_.front())) {
    events_.push_back(std::move(queue_.front()));
    queue_.pop_front();
  }

  pair_.Step(seconds);
  FollowPair();
  if (!multiTouch_) {
    for (Finger& f : fingers_) {
      if (f.index > 0) f.phase = Finger::Ended;
    }
  }
}

bool Input::Take(const InputEvent& event) {
  if (const auto* key = std::get_if<KeyEvent>(&event)) {
    const bool isForText = writing_ && (composes_ || key->key != Key::Escape);
    if (key->repeat || (key->down && isForText)) return true;
    if (key->down && !Held(key->key)) {
      held_.push_back(key->key);
      pressed_.push_back(key->key);
    } else if (!key->down && std::erase(held_, key->key) > 0) {
      released_.push_back(key->key);
    }
  } else if (const auto* mouse = std::get_if<MouseEvent>(&event)) {
    return TakeMouse(*mouse);
  } else if (const auto* touch = std::get_if<TouchEvent>(&event)) {
    return TakeTouch(*touch);
  } else if (const auto* compose = std::get_if<ComposeEvent>(&event)) {
    composes_ = !compose->text.empty();
  } else if (std::holds_alternative<TextEvent>(event)) {
    composes_ = false;
  } else if (const auto* wheel = std::get_if<WheelEvent>(&event)) {
    wheel_ += wheel->notches;
    const bool free = std::ranges::all_of(fingers_, &Finger::simulated);
    if (multiTouch_ && free && !CanvasCovers(pointer_)) {
      pair_.Spread(pointer_, wheel->notches);
    }
  }
  return true;
}

bool Input::TakeMouse(const MouseEvent& event) {
  const glm::vec2 moved = event.position - pointer_;
  if (event.button == 1) {
    if (event.kind == MouseEvent::Press) {
      if (std::ranges::any_of(fingers_, &Finger::simulated)) {
        pair_.LetGo();  // the simulated fingers are lifted first
        return false;
      }
      const bool ctrl = Held(Key::LeftCtrl) || Held(Key::RightCtrl);
      if (ctrl && multiTouch_ && fingers_.empty() && !CanvasCovers(event.position))
        pair_.Grip(event.position);
    }
    if (pair_.gripped()) {
      if (event.kind == MouseEvent::Move) pair_.Turn(moved.x);
      if (event.kind == MouseEvent::Release) pair_.LetGo();
    } else if (!TakeTouch({static_cast<TouchEvent::Kind>(event.kind), Finger::kMouse, event.position})) {
      return false;
    }
  }
  pointer_ = event.position;
  return true;
}

// Applies a touch event. The frame in which a finger touches, and the one in which it lifts, must be visible
// to all code, so the finger's next event then waits for another frame.
bool Input::TakeTouch(const TouchEvent& event, bool simulated) {
  Finger* finger = Find(event.id);
  if (finger == nullptr) {
    if (event.kind != TouchEvent::Press) return true;
    if (!multiTouch_ && !fingers_.empty()) return true;
    int index = 0;
    while (std::ranges::find(fingers_, index, &Finger::index) != fingers_.end()) ++index;
    // Simulated fingers are never on a canvas: they are put down only where no canvas covers the mouse
    // pointer.
    fingers_.push_back({index, Finger::Began, event.position, event.position, event.position, 0, simulated,
                        event.id, !simulated && CanvasCovers(event.position)});
    std::ranges::sort(fingers_, {}, &Finger::index);
    return true;
  }
  if (finger->phase == Finger::Began || finger->phase == Finger::Ended) return false;
  if (event.kind == TouchEvent::Press) return true;
  if (event.position != finger->position) finger->phase = Finger::Moved;
  finger->position = event.position;
  if (event.kind == TouchEvent::Release) finger->phase = Finger::Ended;
  return true;
}

void Input::FollowPair() {
  const auto positions = pair_.positions();
  for (int i = 0; i < 2; ++i) {
    const bool known = Find(kPair[i]) != nullptr;
    if (!known && !pair_.down()) continue;
    const auto kind = !known ? TouchEvent::Press : pair_.down() ? TouchEvent::Move : TouchEvent::Release;
    TakeTouch({kind, kPair[i], positions[i]}, true);
  }
}

}  // namespace engine
