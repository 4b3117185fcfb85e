#pragma once

#include <cstdint>
#include <optional>

#include "engine/scene/component.h"

namespace engine {

// A started routine as the engine steps it. The coroutine frame goes when the routine ends, however it ends.
struct RoutineState {
  RoutineState(Component& owner, Steps steps)
      : owner(owner), steps(std::move(steps)), current(this->steps->handle_) {
    current.promise().routine = this;
  }

  bool done() const { return steps->handle_.done(); }
  std::exception_ptr error() const { return steps->handle_.promise().error; }

  Ref<Component> owner;
  std::optional<Steps> steps;  // none once it is over, though handles may remain
  Steps::Handle current;       // the innermost of the nested Steps, which goes on next
  Wait wait;
  std::uint64_t suspendedIn = 0;  // the frame
  bool running = false;
  bool ended = false;
};

}  // namespace engine
