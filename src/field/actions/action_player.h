#pragma once

#include <algorithm>
#include <map>

#include "engine/scene/object.h"
#include "field/actions/action_executor.h"

namespace field {

// Plays the actions of a figure by name, one at a time. Lives on its object.
class Player : public engine::Component {
 public:
  std::function<void()> onFinish;  // an action has come to its end
  bool pause = false;

  // Throws std::invalid_argument where two actions have the same name. The receiver must live as long as
  // this.
  void Setup(const ContentEntity& content, IReceiver& receiver);
  // An unknown name stops the action that plays, as it stands.
  void Play(const std::string& name);
  const ActionEntity* GetActionEntity(const std::string& name) const;
  void Release() { actionExecutor_.Release(); }

  // How long the action plays already, in seconds.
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
