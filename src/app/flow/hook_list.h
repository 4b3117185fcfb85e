#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <utility>

namespace Fwk::Scene {

template <class Signature>
class HookList;

// Handlers that are asked in their order; the answer of the last one counts.
template <class R, class... Args>
class HookList<R(Args...)> {
 public:
  using Id = std::uint64_t;

  Id Add(std::function<R(Args...)> handler) {
    handlers_.emplace_back(++last_, std::move(handler));
    return last_;
  }
  void Remove(Id id) {
    handlers_.remove_if([id](const auto& handler) { return handler.first == id; });
  }
  bool empty() const { return handlers_.empty(); }

  // There must be one.
  R operator()(const Args&... args) const {
    for (auto handler = handlers_.begin(); std::next(handler) != handlers_.end(); ++handler) {
      (void)handler->second(args...);
    }
    return handlers_.back().second(args...);
  }

 private:
  std::list<std::pair<Id, std::function<R(Args...)>>> handlers_;
  Id last_ = 0;
};

}  // namespace Fwk::Scene
