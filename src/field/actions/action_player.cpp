#include "field/actions/action_player.h"

#include <stdexcept>

#include "framework/objects/call.h"

namespace field {

void Player::OnCreate() {
  m_ActionExecutor.onFinished = [this] { framework::Call(onFinish); };
  SetEnabled(false);
}

void Player::Setup(const ContentEntity& content, IReceiver& receiver) {
  std::map<std::string, ActionEntity> actions;
  for (const ActionEntity& action : content.actions) {
    if (!actions.emplace(action.name, action).second) {
      throw std::invalid_argument("two actions have the name " + action.name);
    }
  }
  m_ActionDictionary = std::move(actions);
  m_Receiver = &receiver;
}

void Player::Play(const std::string& name) {
  const ActionEntity* action = GetActionEntity(name);
  if (action != nullptr) m_ActionExecutor.Setup(*action, *m_Receiver);
  SetEnabled(action != nullptr);
}

const ActionEntity* Player::GetActionEntity(const std::string& name) const {
  const auto found = m_ActionDictionary.find(name);
  return found != m_ActionDictionary.end() ? &found->second : nullptr;
}

void Player::OnUpdate() {
  if (!pause) m_ActionExecutor.Update(engine::Engine::Current().clock().delta);
}

}  // namespace field
