#include "engine/canvas/event_system.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/canvas_tree.h"
#include "engine/log/exceptions.h"
#include "engine/scene/now.h"

namespace engine {

namespace {

EventSystem* current = nullptr;

template <class F>
void Guarded(const Component& component, F call) {
  try {
    call();
  } catch (const std::exception& e) {
    LogException(component.Name(), e);
  }
}

// A kind of pointer event: the interface that handles it, and the listeners of a PointerTrigger.
template <class Handler, void (Handler::*call)(PointerEvent&), PointerTrigger::Kind trigger>
struct KindOf {
  static bool Handles(Component& component) {
    if (!component.isActiveAndEnabled()) return false;
    if (auto* listeners = dynamic_cast<PointerTrigger*>(&component)) return !listeners->on(trigger).empty();
    return dynamic_cast<Handler*>(&component) != nullptr;
  }
  static void Call(Component& component, PointerEvent& event) {
    if (auto* listeners = dynamic_cast<PointerTrigger*>(&component)) {
      listeners->on(trigger).Raise(event);
    } else {
      Guarded(component, [&] { (dynamic_cast<Handler&>(component).*call)(event); });
    }
  }
};
using EnterKind = KindOf<EnterHandler, &EnterHandler::OnPointerEnter, PointerTrigger::Enter>;
using ExitKind = KindOf<ExitHandler, &ExitHandler::OnPointerExit, PointerTrigger::Exit>;
using PressKind = KindOf<PressHandler, &PressHandler::OnPointerDown, PointerTrigger::Press>;
using ReleaseKind = KindOf<ReleaseHandler, &ReleaseHandler::OnPointerUp, PointerTrigger::Release>;
using ClickKind = KindOf<ClickHandler, &ClickHandler::OnPointerClick, PointerTrigger::Click>;
using PotentialDragKind = KindOf<PotentialDragHandler, &PotentialDragHandler::OnInitializePotentialDrag,
                                 PointerTrigger::PotentialDrag>;
using BeginDragKind = KindOf<BeginDragHandler, &BeginDragHandler::OnBeginDrag, PointerTrigger::BeginDrag>;
using DragKind = KindOf<DragHandler, &DragHandler::OnDrag, PointerTrigger::Drag>;
using EndDragKind = KindOf<EndDragHandler, &EndDragHandler::OnEndDrag, PointerTrigger::EndDrag>;
struct WheelKind : KindOf<WheelHandler, &WheelHandler::OnWheel, PointerTrigger::Wheel> {
  static bool Handles(Component& component) {
    const auto* handler = dynamic_cast<WheelHandler*>(&component);
    return KindOf::Handles(component) && (handler == nullptr || handler->TakesWheel());
  }
};

// Returns the nearest object, from this one upwards, with a component that handles this kind of event.
template <class Kind>
Object* HandlerAbove(Object* object) {
  for (; object != nullptr; object = object->parent()) {
    if (std::ranges::any_of(object->components(), [](const auto& c) { return Kind::Handles(*c); }))
      return object;
  }
  return nullptr;
}

// Runs `call` for the components of an object that `chooses` accepts. A call may destroy the object, or use
// this function again.
template <class Chooses, class F>
void ForEachComponent(Object* object, Chooses chooses, F call) {
  if (object == nullptr || object->isDestroying()) return;
  static std::vector<Ref<Component>> chosen;  // a stack, as calls may be nested
  const std::size_t begin = chosen.size();
  for (const auto& component : object->components()) {
    if (chooses(*component)) chosen.emplace_back(*component);
  }
  const std::size_t end = chosen.size();
  for (std::size_t i = begin; i < end; ++i) {
    if (Component* component = chosen[i].get()) call(*component);
  }
  chosen.resize(begin);
}

// Sends an event to all its handlers on one object.
template <class Kind>
void Send(Object* object, PointerEvent& event) {
  ForEachComponent(object, Kind::Handles, [&](Component& c) { Kind::Call(c, event); });
}

template <class F>
void ForEachComponent(Object* object, F call) {
  ForEachComponent(
      object, [](const Component&) { return true; },
      [&](Component& c) {
        if (c.isActiveAndEnabled()) Guarded(c, [&] { call(c); });
      });
}

}  // namespace

void Decision::OnCreate() { object().Add<CanvasGroup>(); }

void Decision::OnEnable() {
  since_ = RealTime();
  isSeen_ = current != nullptr && current->isTapOnUi();
}

void Decision::OnUpdate() {
  const double last = current != nullptr ? current->lastInput() : since_;
  pause_ = (RealTime() - std::max(since_, last)) / EventSystem::kPause;
  isSeen_ |= pause_ >= 1;
  object().Get<CanvasGroup>()->SetAlpha(isShown() ? 1 : static_cast<float>(pause_ * pause_ * pause_));
}

double Decision::age() const { return RealTime() - since_; }

bool Decision::isNew() const {
  constexpr double kLook = 1;  // seconds that the player needs to notice a decision
  return isChoice() && age() < kLook;
}

void PointerTrigger::RemoveAll() {
  for (auto& event : events_) event.RemoveAll();
}

EventSystem& EventSystem::Current() {
  if (current == nullptr) throw std::logic_error("pointer events need a Ui");
  return *current;
}
EventSystem* EventSystem::Find() { return current; }

EventSystem::EventSystem() { current = this; }
EventSystem::~EventSystem() {
  if (current == this) current = nullptr;
}

// ---- What lies below a point

std::shared_ptr<void> EventSystem::AddFieldCast(int order, FieldCast cast) {
  auto kept = std::make_shared<FieldCast>(std::move(cast));
  std::erase_if(casts_, [](const Cast& c) { return c.cast.expired(); });
  casts_.insert(std::ranges::upper_bound(casts_, order, {}, &Cast::order), {order, kept});
  return kept;
}

std::optional<Hit> EventSystem::HitAt(glm::vec2 screen, bool forText) const {
  const auto& canvases = Canvas::All();
  for (std::size_t i = canvases.size(); i-- > 0;) {
    Canvas& canvas = *canvases[i];
    canvas.tree().Update();
    const Graphic* graphic = canvas.tree().HitAt(screen, forText);
    if (graphic == nullptr) continue;
    Hit hit{.object = graphic->object(), .onCanvas = true};
    if (const auto local = graphic->rect().ScreenToLocal(screen)) {
      hit.worldPosition = graphic->object().TransformPoint(glm::vec3(*local, 0));
    }
    return hit;
  }
  for (std::size_t i = 0; i < casts_.size(); ++i) {
    const auto cast = casts_[i].cast.lock();
    if (cast == nullptr) continue;
    if (auto hit = (*cast)(screen)) return hit;
  }
  return std::nullopt;
}

bool EventSystem::IsOverUi(glm::vec2 screen) const {
  const auto hit = HitAt(screen);
  return hit && hit->onCanvas;
}

// ---- Pointers

std::shared_ptr<EventSystem::Pointer> EventSystem::Of(int id) {
  for (const auto& pointer : pointers_) {
    if (pointer->event.id == id) return pointer;
  }
  auto made = std::make_shared<Pointer>();
  made->event.id = id;
  pointers_.push_back(made);
  return made;
}

void EventSystem::Feed(const PointerSample& sample) {
  const auto pointer = Of(sample.id);  // shared, as a handler may feed a sample that removes the pointer
  PointerEvent& event = pointer->event;
  const bool isNew = std::exchange(pointer->seen, true) == false;
  event.delta = isNew ? glm::vec2(0) : sample.position - event.position;
  event.position = sample.position;

  const auto hit = HitAt(sample.position);
  pointer->overUi = hit && hit->onCanvas;
  event.hovered = hit ? hit->object : Ref<Object>();
  if (hit) event.worldPosition = hit->worldPosition;
  Enter(*pointer, event.hovered.get());

  const bool pressed = sample.button == 0 ? sample.pressed : pointer->down;  // other buttons don't press
  if (pressed && !pointer->down) {
    Press(*pointer);
  } else if (pointer->down) {
    Drag(*pointer);
    if (!pressed) Release(*pointer);
  }
  if (sample.wheel != glm::vec2(0)) {
    event.wheel = sample.wheel;
    Send<WheelKind>(HandlerAbove<WheelKind>(event.hovered.get()), event);
    event.wheel = {0, 0};
  }
  if (sample.id != PointerSample::kMouse && !pressed) {  // the finger has left the screen
    Enter(*pointer, nullptr);
    std::erase(pointers_, pointer);
  }
}

void EventSystem::Enter(Pointer& pointer, Object* hit) {
  Object* now = HandlerAbove<EnterKind>(hit);
  if (now == nullptr) now = HandlerAbove<ExitKind>(hit);
  if (pointer.entered == now) return;
  const Ref<Object> former = std::exchange(pointer.entered, Ref<Object>(now));
  Send<ExitKind>(former.get(), pointer.event);
  Send<EnterKind>(pointer.entered.get(), pointer.event);
}

void EventSystem::Press(Pointer& pointer) {
  PointerEvent& event = pointer.event;
  Object* hit = event.hovered.get();
  pointer.down = true;
  pointer.inField = !pointer.overUi;
  event.pressPosition = event.position;
  event.delta = {0, 0};
  event.dragging = false;
  event.usesDragThreshold = true;
  event.pressed = HandlerAbove<PressKind>(hit);
  pointer.clickable = HandlerAbove<ClickKind>(hit);
  event.clicks = !IsHasty(pointer);
  pointer.isSecond = RealTime() - lastTap_.time < kHaste && IsAtLastTap(pointer);
  lastInput_ = RealTime();
  if (!event.clicks) pointer.clickable = {};
  if (!event.pressed) event.pressed = pointer.clickable;
  event.dragged = HandlerAbove<DragKind>(hit);

  // A press elsewhere ends the selection. An object that wants to be selected does that in its own handler.
  if (event.clicks && selected_ && selected_ != event.pressed.get()) Select(nullptr);
  Send<PressKind>(event.pressed.get(), event);
  Send<PotentialDragKind>(event.dragged.get(), event);
}

void EventSystem::Drag(Pointer& pointer) {
  PointerEvent& event = pointer.event;
  const glm::vec2 way = event.position - event.pressPosition;
  const bool isFar = glm::dot(way, way) >= kDragThreshold * kDragThreshold;
  if (isFar && pointer.inField) pointer.clickable = {};
  if (event.delta == glm::vec2(0) || !event.dragged) return;
  if (!event.dragging) {
    if (event.usesDragThreshold && !isFar) return;
    Send<BeginDragKind>(event.dragged.get(), event);
    event.dragging = true;
    // An object that loses the pointer to the dragged one gets its release now, and no click.
    if (event.pressed && event.pressed != event.dragged) {
      Send<ReleaseKind>(std::exchange(event.pressed, {}).get(), event);
    }
    if (pointer.clickable != event.dragged) pointer.clickable = {};
  }
  Send<DragKind>(event.dragged.get(), event);
}

bool EventSystem::IsAtLastTap(const Pointer& pointer) const {
  return glm::distance(pointer.event.position, lastTap_.position) < 2 * kDragThreshold;
}

// Whether a press was meant for what was there before, because it comes so soon. Two taps on the map are
// never hasty: they may paint neighbouring blocks.
bool EventSystem::IsHasty(const Pointer& pointer) const {
  const bool isSame = pointer.clickable && pointer.clickable == lastTap_.on.get();
  const auto* decision = pointer.clickable ? pointer.clickable->GetInParents<Decision>() : nullptr;
  if (decision != nullptr && !decision->isShown()) return true;
  const bool isSoon = RealTime() - lastTap_.time < kHaste || (decision != nullptr && decision->isNew());
  return (pointer.overUi || lastTap_.overUi) && !isSame && isSoon && IsAtLastTap(pointer);
}

void EventSystem::Release(Pointer& pointer) {
  PointerEvent& event = pointer.event;
  pointer.down = false;
  Send<ReleaseKind>(event.pressed.get(), event);
  if (pointer.clickable && pointer.clickable == HandlerAbove<ClickKind>(event.hovered.get())) {
    lastTap_ = {pointer.clickable, event.position, RealTime(), pointer.overUi, pointer.isSecond};
    if (event.clicks) Send<ClickKind>(pointer.clickable.get(), event);
  }
  if (event.dragging) Send<EndDragKind>(event.dragged.get(), event);
  event.dragging = false;
  event.pressed = event.dragged = pointer.clickable = {};
}

void EventSystem::CancelClicks() {
  for (const auto& pointer : pointers_) pointer->clickable = {};
}

// ---- Selection and typing

void EventSystem::Select(Object* object) {
  if (selected_ == object) return;
  const Ref<Object> former = std::exchange(selected_, Ref<Object>(object));
  if (object != nullptr && object->Get<TextReceiver>() != nullptr) {
    std::erase_if(written_, [&](const auto& field) { return !field || field == object; });
    written_.push_back(selected_);
  }
  ForEachComponent(former.get(), [](Component& c) {
    if (auto* handler = dynamic_cast<DeselectHandler*>(&c)) handler->OnDeselect();
  });
  ForEachComponent(selected_.get(), [](Component& c) {
    if (auto* handler = dynamic_cast<SelectHandler*>(&c)) handler->OnSelect();
  });
}

bool EventSystem::TakeReturn(const Object& object) {
  if (freeReturn_ != RealTime() || RealTime() - lastKey_ < kPause || !IsWithinReach(object)) return false;
  lastInput_ = lastKey_ = freeReturn_;
  return true;
}

namespace {

glm::vec2 WayOf(Key key) {
  return {(key == Key::Right) - (key == Key::Left), (key == Key::Up) - (key == Key::Down)};
}

ArrowHandler* ArrowHandlerAbove(const Object* object, glm::vec2 way) {
  for (; object != nullptr; object = object->parent()) {
    for (const auto& component : object->components()) {
      auto* handler = dynamic_cast<ArrowHandler*>(component.get());
      if (handler != nullptr && component->isActiveAndEnabled() && handler->TakesArrow(way)) return handler;
    }
  }
  return nullptr;
}

Area OnScreen(const Rect& rect) {
  Area seen{glm::vec2(INFINITY), glm::vec2(-INFINITY)};
  for (const glm::vec2 corner : rect.corners())
    seen = {glm::min(seen.min, corner), glm::max(seen.max, corner)};
  return seen;
}

}  // namespace

ArrowHandler* EventSystem::FindArrowHandler(glm::vec2 way) const {
  if (way == glm::vec2(0)) return nullptr;
  if (selected_ && selected_->Get<TextReceiver>() != nullptr) return nullptr;  // arrows move the caret
  if (auto* handler = ArrowHandlerAbove(selected_.get(), way)) return handler;
  const auto mouse =
      std::ranges::find(pointers_, PointerSample::kMouse, [](const auto& p) { return p->event.id; });
  return mouse != pointers_.end() ? ArrowHandlerAbove((*mouse)->event.hovered.get(), way) : nullptr;
}

void EventSystem::DeselectIn(const Object& object) {
  for (const Object* o = selected_.get(); o != nullptr; o = o->parent()) {
    if (o == &object) return Select(nullptr);
  }
}

// Tests the middle of the part that masks leave visible. In a group that takes no hits yet, text fields count
// as reachable, so that the player can already type.
bool EventSystem::IsWithinReach(const Object& object) const {
  const Rect* rect = FindRect(object);
  const Canvas* canvas = rect != nullptr ? rect->canvas() : nullptr;
  if (canvas == nullptr) return false;
  Area seen = OnScreen(*rect);
  for (const Object* o = object.parent(); o != nullptr; o = o->parent()) {
    if (const Mask* mask = o->Get<Mask>(); mask != nullptr && mask->isActiveAndEnabled()) {
      seen = seen.Cut(OnScreen(*FindRect(*o)));
    }
    const auto* group = o->Get<CanvasGroup>();
    if (group != nullptr && !group->takesHits()) return object.Get<TextReceiver>() != nullptr;
  }
  const auto hit = HitAt(seen.centre(), object.Get<TextReceiver>() != nullptr);
  for (const Object* o = hit ? hit->object.get() : nullptr; o != nullptr; o = o->parent()) {
    if (o == &object) return true;
  }
  return false;
}

void EventSystem::Feed(const InputEvent& typed) {
  if (selected_ && !IsWithinReach(*selected_)) Select(nullptr);
  const auto* key = std::get_if<KeyEvent>(&typed);
  const bool isPress = key != nullptr && key->down && !key->repeat;
  const bool submits = isPress && key->key == Key::Return;
  if (submits && !selected_) {
    freeReturn_ = RealTime();
  } else if (isPress || (key == nullptr && !selected_)) {  // or text for what a window has just covered
    lastInput_ = lastKey_ = RealTime();
  }
  const glm::vec2 way = key != nullptr && key->down ? WayOf(key->key) : glm::vec2(0);
  if (ArrowHandler* handler = FindArrowHandler(way)) return handler->OnArrow(way);
  ForEachComponent(selected_.get(), [&](Component& c) {
    if (auto* receiver = dynamic_cast<TextReceiver*>(&c)) {
      receiver->OnTyped(typed);
    } else if (auto* handler = submits ? dynamic_cast<SubmitHandler*>(&c) : nullptr) {
      handler->OnSubmit();
    }
  });
}

}  // namespace engine
