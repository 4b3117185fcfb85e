#include "field/actions/action_player.h"

#include <stdexcept>

#include "framework/objects/call.h"

namespace field {

void Player::OnCreate() {
  actionExecutor_.onFinished = [this] { framework::Call(onFinish); };
  SetEnabled(false);
}

void Player::Setup(const ContentEntity& content, IReceiver& receiver) {
  std::map<std::string, ActionEntity> actions;
  for (const ActionEntity& action : content.actions) {
    if (!actions.emplace(action.name, action).second) {
      throw std::invalid_argument("two actions have the name " + action.name);
    }
  }
  actions_ = std::move(actions);
  receiver_ = &receiver;
}

void Player::Play(const std::string& name) {
  const ActionEntity* action = GetActionEntity(name);
  if (action != nullptr) actionExecutor_.Setup(*action, *receiver_);
  SetEnabled(action != nullptr);
}

const ActionEntity* Player::GetActionEntity(const std::string& name) const {
  const auto found = actions_.find(name);
  return found != actions_.end() ? &found->second : nullptr;
}

void Player::OnUpdate() {
  if (!pause) actionExecutor_.Update(engine::Engine::Current().clock().delta);
}

}  // namespace field
