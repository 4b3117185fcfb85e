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

  const std::string& actionName() const { return m_ActionName; }
  float elapsedTime() const { return m_ElapsedTime; }
  float totalTime() const { return m_TotalTime; }

 private:
  struct Event {
    float begin, end;
    std::function<void()> start, finish;  // the latter may be empty
  };
  using Events = std::vector<Event>;

  std::string m_ActionName;
  float m_TotalTime = 0, m_ElapsedTime = 0;
  std::shared_ptr<const Events> m_Events;  // while it runs
};

}  // namespace field
