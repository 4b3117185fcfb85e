#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>

namespace framework {

// Named values that are passed to a state.
using Parameters = std::shared_ptr<std::map<std::string, std::any>>;

// States keyed by an enumeration, each with optional actions on entry, on update and on exit.
template <class T>
class StateMachine {
 public:
  using EnterAct = std::function<void(const Parameters&)>;
  using Act = std::function<void()>;

  void Add(T key, EnterAct enterAct, Act updateAct = nullptr, Act exitAct = nullptr) {
    const bool added = states_
                           .emplace(key, std::make_shared<State>(State{
                                             std::move(enterAct), std::move(updateAct), std::move(exitAct)}))
                           .second;
    if (!added) throw std::invalid_argument("the state is registered already");
  }

  // Leaves the current state first, even when the new key turns out to be unknown.
  void SetState(T key, const Parameters& parameters = nullptr) {
    if (const auto left = currentState_) {
      if (left->exitAct) left->exitAct();
      if (left->parameters != nullptr) left->parameters->clear();
      left->parameters = nullptr;
    }
    const auto next = states_.at(key);
    currentState_ = next;
    currentKey_ = key;
    if (next->enterAct) next->enterAct(parameters);
    if (parameters != nullptr) next->parameters = parameters;
  }

  void Update() {
    if (const auto state = currentState_; state != nullptr && state->updateAct) state->updateAct();
  }

  // Removes all states without running the current one's exit action; `currentState` keeps its key.
  void Clear() {
    states_.clear();
    currentState_ = nullptr;
  }

  T currentState() const { return currentKey_; }

 private:
  struct State {
    EnterAct enterAct;
    Act updateAct, exitAct;
    Parameters parameters{};
  };

  std::map<T, std::shared_ptr<State>> states_;
  std::shared_ptr<State> currentState_;
  T currentKey_{};
};

}  // namespace framework
