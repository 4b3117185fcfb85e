#pragma once

#include <array>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/event.h"

namespace engine {

// The per-frame hooks that a component class overrides. Only those are called.
enum Hook { kHookFixedUpdate, kHookUpdate, kHookAnimate, kHookLateUpdate, kHookCount };
struct Hooks {
  std::array<bool, kHookCount> overridden{};
  std::type_index type = typeid(void);
};

// The type of a hook that a class doesn't override: an override has another member type. A private override
// can't be named below, which also makes the concepts false.
using PlainHook = void (Component::*)();
template <class T>
concept PlainFixedUpdate = std::is_same_v<decltype(&T::OnFixedUpdate), PlainHook>;
template <class T>
concept PlainUpdate = std::is_same_v<decltype(&T::OnUpdate), PlainHook>;
template <class T>
concept PlainAnimate = std::is_same_v<decltype(&T::OnAnimate), PlainHook>;
template <class T>
concept PlainLateUpdate = std::is_same_v<decltype(&T::OnLateUpdate), PlainHook>;

template <class T>
Hooks HooksOf() {
  return {{!PlainFixedUpdate<T>, !PlainUpdate<T>, !PlainAnimate<T>, !PlainLateUpdate<T>}, typeid(T)};
}

// Moments of the frame at which other layers of the engine do their part, in this order. FixedStep comes
// after the hooks of every fixed step.
enum class Moment { Input, FixedStep, Layout, Draw, End };

// The clocks of the frame, sampled once when it begins.
struct Clock {
  float delta = 0;          // scaled game time since the last frame
  float unscaledDelta = 0;  // real time since the last frame
  double time = 0;          // scaled game time since start
  double realtime = 0;      // real time since start
  float scale = 1;
  float fixedDelta = 1 / 60.f;  // seconds; a whole number of steps per frame keeps movement even
  std::uint64_t frame = 0;
};

// The running scene: owns all objects and advances them frame by frame. One exists at a time; the game's main
// loop and every test make their own. Frame order:
//   input, answers from other threads, start hooks, fixed steps, updates, routines, animators,
//   late updates, canvas layout, drawing, end-of-frame routines, destruction.
class Engine {
 public:
  Engine();
  ~Engine();
  Engine(const Engine&) = delete;
  Engine& operator=(const Engine&) = delete;

  static Engine& Current();
  static bool Exists();

  // Advances everything by this much real time, without a window or a wall clock.
  void Step(float seconds);
  const Clock& clock() const { return clock_; }
  void SetTimeScale(float scale) { clock_.scale = scale; }

  // Runs an action on the main thread at the start of the next frame. Can be called from any thread.
  void Post(std::function<void()> action);
  // Runs an action at this moment of every frame, as long as the returned handle exists.
  std::shared_ptr<void> At(Moment moment, std::function<void()> action);

  // Sets the order in which classes get a per-frame hook: the listed ones go first, in the order of the list.
  void SetOrder(Hook hook, const std::vector<std::type_index>& classes);

  // App events, passed to every component. Quit ends the main loop after the frame.
  void Pause(bool paused);
  void Focus(bool focused);
  void Quit();
  bool quitRequested() const { return quit_; }

  // Replaces all objects, except for those kept alive, with the objects of a scene from the catalogue. All
  // creation hooks run now, all start hooks in the next frame. SceneMode::Add keeps the existing objects.
  enum class SceneMode { Replace, Add };
  bool LoadScene(std::string_view name, SceneMode mode = SceneMode::Replace);
  const std::string& activeScene() const { return activeScene_; }

  const std::vector<std::unique_ptr<Object>>& roots() const { return roots_; }
  Object* Find(std::string_view path) const;  // searches the roots and everything below them
  std::size_t objectCount() const { return objectCount_; }

 private:
  friend class Component;
  friend class Object;
  friend class Routine;
  friend struct Steps::promise_type;
  friend struct RoutineState;
  friend void Destroy(Object& object);
  friend void Destroy(Component& component);
  friend void DestroyNow(Object& object);

  // The components with one per-frame hook, in calling order.
  struct HookCalls {
    struct Entry {
      int order;
      Ref<Component> component;
    };
    std::vector<Entry> entries, added;
    std::unordered_map<std::type_index, int> orders;
    int OrderOf(std::type_index type) const;
    void Merge(bool dropDestroyed);
  };

  void Register(Component& component, const Hooks& hooks);
  void Call(Hook hook, void (Component::*call)(), const char* name);
  void RunStartHooks();
  void RunAnswers();
  void RunMoment(Moment moment);
  void StepRoutines(Wait::Phase phase);
  void ResumeWaitersOfEnded();
  void Resume(const std::shared_ptr<RoutineState>& routine);
  void DropEndedRoutines();
  void FinishDestruction();
  void Finish(std::unique_ptr<Object> object);
  void ForEachComponent(const std::function<void(Component&)>& visit);
  // Runs a hook and logs its exception.
  template <class F>
  void Guard(Component& component, const char* hook, F&& call);

  Clock clock_;
  double fixedTime_ = 0;
  std::vector<std::unique_ptr<Object>> roots_;
  std::vector<std::unique_ptr<Object>> destroyed_;
  std::vector<Ref<Component>> destroyedComponents_;
  std::vector<Ref<Component>> starting_;
  std::array<HookCalls, kHookCount> hooks_;
  std::vector<std::shared_ptr<RoutineState>> routines_;
  bool routineEnded_ = false;
  bool somethingDestroyed_ = false;
  struct MomentAction {
    Moment moment;
    std::weak_ptr<std::function<void()>> action;
  };
  std::vector<MomentAction> moments_;
  std::mutex answersMutex_;
  std::vector<std::function<void()>> answers_, answersNow_;
  std::string activeScene_;
  std::size_t objectCount_ = 0;
  bool quit_ = false;
};

template <class F>
void Engine::Guard(Component& component, const char* hook, F&& call) {
  try {
    call();
  } catch (const std::exception& e) {
    LogException(component.Name() + "." + hook, e);
  }
}

}  // namespace engine
