#include "engine/canvas/layout.h"

#include <algorithm>

namespace engine {

namespace {

constexpr int kMostRounds = 8;  // rounds per frame; a layout that keeps changing continues in the next frame

std::vector<Ref<Rect>> marked;
std::vector<Ref<Component>> listeners, told;
const Rect* arranging = nullptr;  // everything below this rectangle is being laid out; null: none
bool updating = false;

bool IsOn(const Component& c) { return c.isActiveAndEnabled(); }

LayoutController* ControllerIn(const std::unique_ptr<Component>& component) {
  return IsOn(*component) ? dynamic_cast<LayoutController*>(component.get()) : nullptr;
}

// Returns the topmost layout group that depends on the rectangle's size or position, or null if there is
// none.
Rect* RootOf(Rect& rect) {
  const auto controls = [](const auto& c) { return ControllerIn(c) != nullptr; };
  const auto arranges = [](const auto& c) {
    const LayoutController* controller = ControllerIn(c);
    return controller != nullptr && controller->arrangesChildren();
  };
  Rect* root = std::ranges::any_of(rect.object().components(), controls) ? &rect : nullptr;
  for (Rect* parent = rect.parent(); parent != nullptr; parent = parent->parent()) {
    if (std::ranges::none_of(parent->object().components(), arranges)) break;
    root = parent;
  }
  return root;
}

bool IsBelow(const Object& object, const Object& ancestor) {
  const Object* o = &object;
  while (o != nullptr && o != &ancestor) o = o->parent();
  return o != nullptr;
}

void Arrange(Object& object, int axis) {
  if (!object.activeInHierarchy()) return;
  // Controllers of the object's own size come before those that arrange its children.
  for (bool children : {false, true}) {
    for (std::size_t i = 0; i < object.components().size(); ++i) {
      LayoutController* controller = ControllerIn(object.components()[i]);
      if (controller != nullptr && controller->arrangesChildren() == children) controller->Arrange(axis);
    }
  }
  for (std::size_t i = 0; i < object.children().size(); ++i) Arrange(*object.children()[i], axis);
}

void Tell(void (LayoutListener::*call)()) {
  for (const auto& component : told) {
    if (!component || !IsOn(*component)) continue;
    if (auto* listener = dynamic_cast<LayoutListener*>(component.get())) (listener->*call)();
  }
}

}  // namespace

void Layout::Mark(Rect& rect) {
  if (arranging != nullptr && IsBelow(rect.object(), arranging->object())) return;
  Rect* root = RootOf(rect);
  if (root == nullptr || std::ranges::find(marked, root, &Ref<Rect>::get) != marked.end()) return;
  marked.emplace_back(root);
}

void Layout::Listen(Component& listener) {
  if (std::ranges::find(listeners, &listener, &Ref<Component>::get) == listeners.end()) {
    listeners.emplace_back(listener);
  }
}

void Layout::RebuildNow(Rect& rect) {
  const Rect* outer = std::exchange(arranging, &rect);
  for (int axis : {0, 1}) Arrange(rect.object(), axis);
  arranging = outer;
}

void Layout::Update() {
  if (updating || (marked.empty() && listeners.empty())) return;
  updating = true;
  std::swap(told, listeners);
  Tell(&LayoutListener::OnPreLayout);
  for (int round = 0; round < kMostRounds && !marked.empty(); ++round) {
    for (const auto& rect : std::exchange(marked, {})) {
      if (rect) RebuildNow(*rect);
    }
  }
  Tell(&LayoutListener::OnPostLayout);
  told.clear();
  updating = false;
}

LayoutLength Layout::LengthOf(const Rect& rect, int axis) {
  LayoutLength result;
  LayoutLength priority{-1e9f, -1e9f, -1e9f};
  const auto take = [](float value, float rank, float& best, float& bestRank) {
    if (value < 0 || rank < bestRank) return;
    best = rank > bestRank ? value : std::max(best, value);
    bestRank = rank;
  };
  for (const auto& component : rect.object().components()) {
    const auto* source = dynamic_cast<const LayoutSource*>(component.get());
    if (source == nullptr || !IsOn(*component)) continue;
    const LayoutLength wish = source->LengthOn(axis);
    const float rank = source->layoutPriority();
    take(wish.minimum, rank, result.minimum, priority.minimum);
    take(wish.preferred, rank, result.preferred, priority.preferred);
    take(wish.flexible, rank, result.flexible, priority.flexible);
  }
  result.minimum = std::max(result.minimum, 0.f);
  result.preferred = std::max(result.preferred, result.minimum);
  result.flexible = std::max(result.flexible, 0.f);
  return result;
}

}  // namespace engine
