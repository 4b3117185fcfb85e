#pragma once

#include <algorithm>
#include <map>

#include "engine/scene/object.h"
#include "field/actions/action_executor.h"

namespace field {

// Plays the actions of a figure by name, one at a time. A component of the figure's object.
class Player : public engine::Component {
 public:
  std::function<void()> onFinish;  // called when an action has reached its end
  bool pause = false;

  // Sets the actions, and the receiver of their events, which must outlive this component. Throws
  // std::invalid_argument if two actions have the same name.
  void Setup(const ContentEntity& content, IReceiver& receiver);
  // Starts an action. An unknown name halts the current one without finishing its events.
  void Play(const std::string& name);
  const ActionEntity* GetActionEntity(const std::string& name) const;
  void Release() { actionExecutor_.Release(); }

  // Returns the seconds since the action started.
  float elapsedTime() const { return std::min(actionExecutor_.elapsedTime(), totalTime()); }
  float totalTime() const { return actionExecutor_.totalTime(); }

  void OnCreate() override;
  void OnUpdate() override;

 private:
  ActionExecutor actionExecutor_;
  std::map<std::string, ActionEntity> actions_;
  IReceiver* receiver_ = nullptr;
};

}  // namespace field
