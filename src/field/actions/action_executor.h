#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "field/actions/receiver.h"

namespace field {

// Runs one action, and notifies the receiver when each event begins and ends.
class ActionExecutor {
 public:
  std::function<void()> onFinished;  // called when the action has reached its end, but not by Release

  // Starts an action. Releases the one that is running.
  void Setup(const ActionEntity& action, IReceiver& receiver);
  // Advances the action, and starts and finishes the events whose time lies within this step. An event at the
  // exact end of the step waits for the next one.
  void Update(float deltaTime);
  // Stops the action and finishes all its events immediately.
  void Release();

  const std::string& actionName() const { return actionName_; }
  float elapsedTime() const { return elapsedTime_; }
  float totalTime() const { return totalTime_; }

 private:
  struct Event {
    float begin, end;
    std::function<void()> start, finish;  // `finish` may be empty
  };
  using Events = std::vector<Event>;

  std::string actionName_;
  float totalTime_ = 0, elapsedTime_ = 0;
  std::shared_ptr<const Events> events_;  // null while no action runs
};

}  // namespace field
