#pragma once

#include <cstdint>
#include <optional>

#include "engine/scene/component.h"

namespace engine {

// A started routine as the engine sees it. Its coroutine frame is destroyed when the routine ends for any
// reason.
struct RoutineState {
  RoutineState(Component& owner, Steps steps)
      : owner(owner), steps(std::move(steps)), current(this->steps->handle_) {
    current.promise().routine = this;
  }

  bool done() const { return steps->handle_.done(); }
  std::exception_ptr error() const { return steps->handle_.promise().error; }

  Ref<Component> owner;
  std::optional<Steps> steps;  // empty once the routine is over, though handles may remain
  Steps::Handle current;       // the innermost of the nested Steps, which continues next
  Wait wait;
  std::uint64_t suspendedIn = 0;  // frame in which the routine was suspended
  bool running = false;
  bool ended = false;
};

}  // namespace engine
