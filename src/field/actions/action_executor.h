#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "field/actions/receiver.h"

namespace field {

// Runs one action: tells the receiver of every event as its time comes.
class ActionExecutor {
 public:
  std::function<void()> onFinished;  // the action has come to its end by itself

  // Releases what runs, and begins anew.
  void Setup(const ActionEntity& action, IReceiver& receiver);
  // An event starts in the step during which its time comes, the step's end not included, and finishes in the
  // same way.
  void Update(float deltaTime);
  // Finishes everything at once.
  void Release();

  const std::string& actionName() const { return actionName_; }
  float elapsedTime() const { return elapsedTime_; }
  float totalTime() const { return totalTime_; }

 private:
  struct Event {
    float begin, end;
    std::function<void()> start, finish;  // the latter may be empty
  };
  using Events = std::vector<Event>;

  std::string actionName_;
  float totalTime_ = 0, elapsedTime_ = 0;
  std::shared_ptr<const Events> events_;  // while it runs
};

}  // namespace field
