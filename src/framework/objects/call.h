#pragma once

#include <functional>
#include <utility>

#include "engine/scene/object.h"

namespace framework {

// Calls an optional callback; a missing one is harmless.
template <class... Params, class... Args>
void Call(const std::function<void(Params...)>& self, Args&&... args) {
  if (self) self(std::forward<Args>(args)...);
}

// Calls an optional callback that returns a value; if it is missing, returns `result`.
template <class R, class... Params, class... Args>
  requires(!std::is_void_v<R>)
R CallOr(const std::function<R(Params...)>& self, R result, Args&&... args) {
  return self ? self(std::forward<Args>(args)...) : result;
}

// Returns a callback that does nothing once its owner is gone, for answers that may come late.
template <class Owner, class F>
auto WhileAlive(Owner& owner, F callback) {
  return [ref = engine::Ref<Owner>(owner), callback = std::move(callback)](auto&&... args) {
    if (ref) callback(std::forward<decltype(args)>(args)...);
  };
}

// Calls an action after some seconds. If the component that runs it is destroyed before, the action isn't
// called:
//   Run(CallAfterSeconds(.3f, [this] { Close(); }));
inline engine::Steps CallAfterSeconds(float seconds, std::function<void()> action) {
  co_await engine::Seconds{seconds};
  Call(action);
}

}  // namespace framework
