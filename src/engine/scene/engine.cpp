#include "engine/scene/engine.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <climits>

#include "engine/scene/catalogue.h"
#include "engine/scene/object.h"
#include "engine/scene/routine_state.h"

namespace engine {

namespace {
Engine* current = nullptr;
}

Engine::Engine() {
  if (current != nullptr) throw std::logic_error("an engine is already running");
  current = this;
  ForgetExceptions();
}

Engine::~Engine() {
  FinishDestruction();
  // Destroys the newest roots first, because they may use older ones until their own end. FinishDestruction
  // also ends the objects that their hooks have destroyed.
  while (!roots_.empty()) {
    DestroyNow(*roots_.back());
    FinishDestruction();
  }
  routines_.clear();
  current = nullptr;
}

Engine& Engine::Current() {
  if (current == nullptr) throw std::logic_error("no engine is running");
  return *current;
}

bool Engine::Exists() { return current != nullptr; }

void Engine::Step(float seconds) {
  ++clock_.frame;
  clock_.unscaledDelta = seconds;
  clock_.delta = seconds * clock_.scale;
  clock_.realtime += clock_.unscaledDelta;
  clock_.time += clock_.delta;

  RunMoment(Moment::Input);
  RunAnswers();
  RunStartHooks();
  while (fixedTime_ + clock_.fixedDelta <= clock_.time) {
    fixedTime_ += clock_.fixedDelta;
    Call(kHookFixedUpdate, &Component::OnFixedUpdate, "OnFixedUpdate");
    RunMoment(Moment::FixedStep);
    StepRoutines(Wait::kFixedStep);
  }
  Call(kHookUpdate, &Component::OnUpdate, "OnUpdate");
  RunStartHooks();
  StepRoutines(Wait::kFrame);
  Call(kHookAnimate, &Component::OnAnimate, "OnAnimate");
  Call(kHookLateUpdate, &Component::OnLateUpdate, "OnLateUpdate");
  RunStartHooks();  // runs before drawing, so that no object is visible before its start hook
  RunMoment(Moment::Layout);
  RunMoment(Moment::Draw);
  StepRoutines(Wait::kEndOfFrame);
  FinishDestruction();
  RunMoment(Moment::End);
}

// ---- Hooks

int Engine::HookCalls::OrderOf(std::type_index type) const {
  const auto found = orders.find(type);
  return found != orders.end() ? found->second : INT_MAX;
}

void Engine::HookCalls::Merge(bool dropDestroyed) {
  if (dropDestroyed) std::erase_if(entries, [](const Entry& e) { return !e.component; });
  if (added.empty()) return;
  entries.insert(entries.end(), std::make_move_iterator(added.begin()), std::make_move_iterator(added.end()));
  added.clear();
  if (!std::ranges::is_sorted(entries, {}, &Entry::order))
    std::ranges::stable_sort(entries, {}, &Entry::order);
}

void Engine::Register(Component& component, const Hooks& hooks) {
  for (int hook = 0; hook < kHookCount; ++hook) {
    if (hooks.overridden[hook]) hooks_[hook].added.push_back({hooks_[hook].OrderOf(hooks.type), component});
  }
}

void Engine::SetOrder(Hook hook, const std::vector<std::type_index>& classes) {
  HookCalls& calls = hooks_[hook];
  calls.orders.clear();
  for (std::size_t i = 0; i < classes.size(); ++i) calls.orders[classes[i]] = static_cast<int>(i);
  calls.Merge(true);
  for (auto& entry : calls.entries) {
    const Component& component = *entry.component;
    entry.order = calls.OrderOf(typeid(component));
  }
  std::ranges::stable_sort(calls.entries, {}, &HookCalls::Entry::order);
}

void Engine::Call(Hook hook, void (Component::*call)(), const char* name) {
  HookCalls& calls = hooks_[hook];
  calls.Merge(false);
  for (std::size_t i = 0; i < calls.entries.size(); ++i) {
    Component* component = calls.entries[i].component.get();
    if (component == nullptr || !component->on_ || !component->started_ || component->destroying_) continue;
    Guard(*component, name, [&] { (component->*call)(); });
  }
}

void Engine::RunStartHooks() {
  std::vector<Ref<Component>> now;
  while (!starting_.empty()) {
    now.clear();
    std::swap(now, starting_);
    for (const auto& ref : now) {
      Component* component = ref.get();
      if (component == nullptr || !component->on_ || component->started_ || component->destroying_) continue;
      component->started_ = true;
      Guard(*component, "OnStart", [&] { component->OnStart(); });
    }
  }
}

void Engine::ForEachComponent(const std::function<void(Component&)>& visit) {
  std::vector<Ref<Component>> all;
  for (const auto& root : roots_) {
    root->Visit([&](Object& o) {
      for (const auto& component : o.components_) all.emplace_back(*component);
    });
  }
  for (const auto& component : all) {
    if (component && component->created_) visit(*component);
  }
}

void Engine::Pause(bool paused) {
  ForEachComponent([&](Component& c) { Guard(c, "OnPause", [&] { c.OnPause(paused); }); });
}

void Engine::Focus(bool focused) {
  ForEachComponent([&](Component& c) { Guard(c, "OnFocus", [&] { c.OnFocus(focused); }); });
}

void Engine::Quit() {
  if (std::exchange(quit_, true)) return;
  ForEachComponent([&](Component& c) { Guard(c, "OnQuit", [&] { c.OnQuit(); }); });
}

// ---- Other threads and layers

void Engine::Post(std::function<void()> action) {
  std::lock_guard lock(answersMutex_);
  answers_.push_back(std::move(action));
}

void Engine::RunAnswers() {
  {
    std::lock_guard lock(answersMutex_);
    std::swap(answers_, answersNow_);
  }
  for (const auto& answer : answersNow_) Try("answer from another thread", answer);
  answersNow_.clear();
}

std::shared_ptr<void> Engine::At(Moment moment, std::function<void()> action) {
  auto kept = std::make_shared<std::function<void()>>(std::move(action));
  moments_.push_back({moment, kept});
  return kept;
}

void Engine::RunMoment(Moment moment) {
  for (std::size_t i = 0; i < moments_.size(); ++i) {
    if (moments_[i].moment != moment) continue;
    if (const auto action = moments_[i].action.lock()) Try("frame", *action);
  }
  if (moment == Moment::End)
    std::erase_if(moments_, [](const MomentAction& m) { return m.action.expired(); });
}

// ---- Routines

void Engine::Resume(const std::shared_ptr<RoutineState>& routine) {
  routine->running = true;
  routine->current.resume();
  routine->running = false;
  if (!routine->done()) return;
  routine->ended = true;
  routineEnded_ = true;
  if (routine->error() && routine->owner) {
    Guard(*routine->owner, "routine", [&] { std::rethrow_exception(routine->error()); });
  }
}

void Engine::StepRoutines(Wait::Phase phase) {
  const std::size_t count = routines_.size();
  for (std::size_t i = 0; i < count; ++i) {
    // Refers to the state, not to the entry of the list, because a routine may start others, and the growing
    // list may be reallocated.
    RoutineState& state = *routines_[i];
    if (state.ended || state.running || state.wait.phase != phase || !state.owner) continue;
    if (phase == Wait::kFrame && state.suspendedIn == clock_.frame) continue;
    if (state.wait.ready != nullptr) {
      bool ready = false;
      Guard(*state.owner, "routine's condition", [&] { ready = state.wait.ready(state.wait.self); });
      if (!ready) continue;
    }
    const auto held = routines_[i];
    Resume(held);
  }
  ResumeWaitersOfEnded();
  DropEndedRoutines();
}

void Engine::ResumeWaitersOfEnded() {
  while (std::exchange(routineEnded_, false)) {
    for (std::size_t i = 0; i < routines_.size(); ++i) {
      const RoutineState& state = *routines_[i];
      if (state.ended || state.running || !state.wait.forRoutine || !state.owner) continue;
      if (!state.wait.ready(state.wait.self)) continue;
      const auto held = routines_[i];
      Resume(held);
    }
  }
}

void Engine::DropEndedRoutines() {
  const auto goesOn = [](const auto& r) { return r->running || (!r->ended && r->owner); };
  if (std::ranges::all_of(routines_, goesOn)) return;
  const auto over = std::stable_partition(routines_.begin(), routines_.end(), goesOn);
  // Ended routines are removed from the list first, because objects in their coroutine frames may start or
  // stop other routines when they are destroyed.
  const std::vector<std::shared_ptr<RoutineState>> ended(over, routines_.end());
  routines_.erase(over, routines_.end());
  for (const auto& routine : ended) routine->steps.reset();
}

// ---- Scenes and destruction

Object* Engine::Find(std::string_view path) const {
  const std::size_t slash = path.find('/');
  for (const auto& root : roots_) {
    if (root->name == path.substr(0, slash)) {
      if (slash == path.npos) return root.get();
      if (Object* found = root->Find(path.substr(slash + 1))) return found;
    }
    if (Object* found = root->Find(path)) return found;
  }
  return nullptr;
}

bool Engine::LoadScene(std::string_view name, SceneMode mode) {
  const auto scene = Catalogue::Current().Load<Template>("Scenes/" + std::string(name));
  if (scene == nullptr) {
    spdlog::error("there is no scene {}", name);
    return false;
  }
  if (mode == SceneMode::Replace) {
    // The old objects are destroyed immediately, so that their singletons are gone before the new scene
    // creates its own.
    std::vector<Ref<Object>> old;
    for (const auto& root : roots_) {
      if (!root->keepAlive_) old.emplace_back(*root);
    }
    for (const auto& root : old) {
      if (root) DestroyNow(*root);
    }
    activeScene_ = name;
  }
  Instantiate(scene->name, nullptr, scene->build);
  return true;
}

void Destroy(Component& component) {
  if (std::exchange(component.destroying_, true)) return;
  Engine::Current().destroyedComponents_.emplace_back(component);
}

void Engine::Finish(std::unique_ptr<Object> object) {
  if (object == nullptr) return;
  somethingDestroyed_ = true;
  object->Visit([&](Object& o) {
    for (std::size_t i = 0; i < o.components_.size(); ++i) o.UpdateOn(*o.components_[i]);
  });
  object->Visit([&](Object& o) {
    for (std::size_t i = 0; i < o.components_.size(); ++i) {
      Component& c = *o.components_[i];
      if (std::exchange(c.created_, false)) Guard(c, "OnDestroy", [&] { c.OnDestroy(); });
    }
  });
}

void Engine::FinishDestruction() {
  while (!destroyed_.empty() || !destroyedComponents_.empty()) {
    for (auto& object : std::exchange(destroyed_, {})) Finish(std::move(object));
    for (const auto& ref : std::exchange(destroyedComponents_, {})) {
      if (!ref) continue;
      Component& component = *ref;
      Object& owner = component.object();
      component.enabled_ = false;
      owner.UpdateOn(component);
      if (component.created_) Guard(component, "OnDestroy", [&] { component.OnDestroy(); });
      component.Forget();
      std::erase_if(owner.components_, [&](const auto& c) { return c.get() == &component; });
      somethingDestroyed_ = true;
    }
  }
  if (!std::exchange(somethingDestroyed_, false)) return;
  for (HookCalls& calls : hooks_) calls.Merge(true);
  DropEndedRoutines();
}

}  // namespace engine
