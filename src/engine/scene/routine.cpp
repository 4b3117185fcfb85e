/*
 * Runs nested coroutines as one routine. Each wait stores its coroutine and a Wait in the
 * RoutineState, while awaiting other Steps passes control straight into them and back when they
 * finish. Throughout, `current` must name the innermost coroutine, because that one continues
 * next.
 */
#include "engine/scene/routine.h"

#include "engine/scene/engine.h"
#include "engine/scene/now.h"
#include "engine/scene/routine_state.h"

namespace engine {

using Promise = Steps::promise_type;

bool Routine::ended() const { return state_ == nullptr || state_->ended || !state_->owner; }

void Routine::Stop() {
  if (state_ == nullptr || state_->ended) return;
  state_->ended = true;
  // Stop only sets flags, so a routine can stop itself while its coroutine is still running.
  if (Engine::Exists()) Engine::Current().routineEnded_ = true;
}

std::coroutine_handle<> Promise::Final::await_suspend(Handle ended) noexcept {
  Promise& promise = ended.promise();
  // The outermost Steps has no caller, so control returns to whoever resumed the routine.
  if (!promise.caller) return std::noop_coroutine();
  promise.routine->current = promise.caller;
  return promise.caller;
}

void Promise::Awaiter::Suspend(Handle handle, const Wait& wait) {
  RoutineState& routine = *handle.promise().routine;
  routine.current = handle;
  routine.wait = wait;
  routine.suspendedIn = Engine::Current().clock().frame;
}

void Promise::SecondsAwaiter::await_suspend(Handle handle) {
  until = GameTime() + left;
  // The pointer stays valid because the awaiter lives in the suspended coroutine's frame.
  wait.self = this;
  wait.ready = [](void* self) { return GameTime() >= static_cast<SecondsAwaiter*>(self)->until; };
  Suspend(handle, wait);
}

void Promise::UntilAwaiter::await_suspend(Handle handle) {
  wait.self = this;
  wait.ready = [](void* self) { return static_cast<UntilAwaiter*>(self)->condition(); };
  Suspend(handle, wait);
}

void Promise::RoutineAwaiter::await_suspend(Handle handle) {
  wait.self = this;
  wait.ready = [](void* self) { return static_cast<RoutineAwaiter*>(self)->other.ended(); };
  wait.forRoutine = true;
  Suspend(handle, wait);
}

std::coroutine_handle<> Promise::StepsAwaiter::await_suspend(Handle caller) {
  Promise& inner = steps.handle_.promise();
  inner.caller = caller;
  inner.routine = caller.promise().routine;
  inner.routine->current = steps.handle_;
  return steps.handle_;
}

void Promise::StepsAwaiter::await_resume() {
  // An exception from the inner Steps continues in the coroutine that awaited them.
  if (steps.handle_.promise().error) std::rethrow_exception(steps.handle_.promise().error);
}

}  // namespace engine
