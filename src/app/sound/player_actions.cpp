#include "app/sound/player_actions.h"

#include <algorithm>

#include "app/resources/resource.h"
#include "app/sound/sound_manager.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/items.h"

namespace app {

void PlayerActions::LoadActionData() {
  m_IsWanted = true;
  Resource::LoadFor<field::ContentEntity>(*this, "ActionData/Players/player", [this](auto content) {
    if (m_IsWanted) m_Content = std::move(content);
  });
}

void PlayerActions::UnloadActionData() {
  m_IsWanted = false;
  m_Content = nullptr;
}

void PlayerActions::PlayItemSound(std::int32_t itemId) const {
  if (const auto item = m_Tables.GetItemData(itemId)) PlayPlayerActionSound(item->actionId);
}

void PlayerActions::PlayPlayerActionSound(const std::string& actionId) const {
  if (actionId.empty() || m_Content == nullptr) return;
  const auto action = std::ranges::find(m_Content->actions, actionId, &field::ActionEntity::name);
  if (action == m_Content->actions.end()) return;
  for (const auto& sound : action->sounds) SoundManager::instance().Play(sound.soundId);
}

}  // namespace app
