#pragma once

#include <optional>
#include <source_location>
#include <stdexcept>
#include <utility>

namespace framework {

// A part of a reply was used that the server had left out.
class AbsentPart : public std::runtime_error {
 public:
  explicit AbsentPart(const std::source_location& place);
};

// The value of a part that the caller can't go on without; throws AbsentPart. The game's borders (request
// callbacks, button actions, the back key, event handlers) catch it, so that a poor reply ends one action and
// not the game.
//   const Player& player = Required(reply.data);
template <class T>
const T& Required(const std::optional<T>& part,
                  std::source_location place = std::source_location::current()) {
  return part ? *part : throw AbsentPart(place);
}
template <class T>
T& Required(std::optional<T>& part, std::source_location place = std::source_location::current()) {
  return part ? *part : throw AbsentPart(place);
}
template <class T>
T Required(std::optional<T>&& part, std::source_location place = std::source_location::current()) {
  return part ? *std::move(part) : throw AbsentPart(place);
}

}  // namespace framework
