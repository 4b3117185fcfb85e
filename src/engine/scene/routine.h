#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace engine {

class Component;
class Engine;
struct RoutineState;

// A handle to a started coroutine. Copies refer to the same one; an empty handle counts as ended.
class Routine {
 public:
  Routine() = default;
  void Stop();
  bool ended() const;

 private:
  friend class Component;
  friend class Engine;
  friend class Steps;
  explicit Routine(std::shared_ptr<RoutineState> state) : state_(std::move(state)) {}
  std::shared_ptr<RoutineState> state_;
};

// Things that a step routine can wait for. It can also wait for other Steps, which run as a part of it, and
// for the end of a Routine.
struct NextFrame {};
struct EndOfFrame {};
struct FixedStep {};
struct Seconds {
  float seconds;  // seconds of scaled game time
};
struct Until {
  std::function<bool()> condition;  // tested immediately, then once a frame
};

// The return type of a coroutine that works over several frames:
//   Steps Blink(Image& image) { for (;;) { image.Toggle(); co_await Seconds{.5f}; } }
// Started by Component::Run.
class [[nodiscard]] Steps {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  explicit Steps(Handle handle) : handle_(handle) {}
  Steps(Steps&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
  Steps& operator=(Steps&&) = delete;
  ~Steps() {
    if (handle_) handle_.destroy();
  }

 private:
  friend class Engine;
  friend struct promise_type;
  friend struct RoutineState;
  Handle handle_;
};

// The condition under which a suspended routine continues.
struct Wait {
  enum Phase { kFrame, kFixedStep, kEndOfFrame };
  Phase phase = kFrame;
  bool (*ready)(void* self) = nullptr;  // null: continues when this phase comes next
  void* self = nullptr;
  bool forRoutine = false;  // waits for another routine: tested again in the same frame when any routine ends
};

struct Steps::promise_type {
  RoutineState* routine = nullptr;
  std::coroutine_handle<promise_type> caller;  // the coroutine that waits for this one
  std::exception_ptr error;

  Steps get_return_object() { return Steps(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  struct Final {
    bool await_ready() noexcept { return false; }
    std::coroutine_handle<> await_suspend(Handle ended) noexcept;
    void await_resume() noexcept {}
  };
  Final final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }

  struct Awaiter {  // base of all awaiters: suspends the routine until `wait` is over
    bool await_ready() { return false; }
    void await_suspend(Handle handle) { Suspend(handle, wait); }
    void await_resume() {}
    static void Suspend(Handle handle, const Wait& wait);
    Wait wait;
  };
  struct SecondsAwaiter : Awaiter {
    explicit SecondsAwaiter(float seconds) : left(seconds) {}
    void await_suspend(Handle handle);
    float left;
    double until = 0;
  };
  struct UntilAwaiter : Awaiter {
    explicit UntilAwaiter(std::function<bool()> f) : condition(std::move(f)) {}
    bool await_ready() { return condition(); }
    void await_suspend(Handle handle);
    std::function<bool()> condition;
  };
  struct RoutineAwaiter : Awaiter {
    explicit RoutineAwaiter(Routine r) : other(std::move(r)) {}
    bool await_ready() { return other.ended(); }
    void await_suspend(Handle handle);
    Routine other;
  };
  struct StepsAwaiter {
    Steps steps;
    bool await_ready() { return false; }
    std::coroutine_handle<> await_suspend(Handle caller);
    void await_resume();
  };

  Awaiter await_transform(NextFrame) { return {{Wait::kFrame}}; }
  Awaiter await_transform(EndOfFrame) { return {{Wait::kEndOfFrame}}; }
  Awaiter await_transform(FixedStep) { return {{Wait::kFixedStep}}; }
  SecondsAwaiter await_transform(Seconds s) { return SecondsAwaiter(s.seconds); }
  UntilAwaiter await_transform(Until u) { return UntilAwaiter(std::move(u.condition)); }
  RoutineAwaiter await_transform(Routine r) { return RoutineAwaiter(std::move(r)); }
  StepsAwaiter await_transform(Steps s) { return {std::move(s)}; }
};

}  // namespace engine
