#pragma once

#include <optional>
#include <stdexcept>
#include <utility>

namespace framework {

// A part of a reply was used that the server had left out.
class AbsentPart : public std::runtime_error {
 public:
  AbsentPart(const char* file, int line);
};

// The value of a part that the caller can't go on without; throws AbsentPart. The game's borders (request
// callbacks, button actions, the back key, event handlers) catch it, so that a poor reply ends one action and
// not the game.
//   const Player& player = Required(reply.data);
template <class T>
const T& Required(const std::optional<T>& part, const char* file = __builtin_FILE(),
                  int line = __builtin_LINE()) {
  return part ? *part : throw AbsentPart(file, line);
}
template <class T>
T& Required(std::optional<T>& part, const char* file = __builtin_FILE(), int line = __builtin_LINE()) {
  return part ? *part : throw AbsentPart(file, line);
}
template <class T>
T Required(std::optional<T>&& part, const char* file = __builtin_FILE(), int line = __builtin_LINE()) {
  return part ? *std::move(part) : throw AbsentPart(file, line);
}

}  // namespace framework
