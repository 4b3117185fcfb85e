#pragma once

#include <optional>
#include <stdexcept>
#include <utility>

namespace framework {

// Thrown when a part of a reply is used that the server left out.
class AbsentPart : public std::runtime_error {
 public:
  AbsentPart(const char* file, int line);
};

// Returns a part of a reply that the caller can't do without; throws AbsentPart if it is missing. The
// outermost handlers of the game (request callbacks, button actions, the back key, event handlers) catch
// that, so that an incomplete reply ends one action and not the game.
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
