/*
 * Loads the player's action data on request and plays the sounds of an action, found by its name
 * or through an item, while staying silent if the item, the action or the data is missing.
 */
#include "app/sound/player_actions.h"

#include <algorithm>

#include "app/resources/resource.h"
#include "app/sound/sound_manager.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/items.h"

namespace app {

void PlayerActions::LoadActionData() {
  isWanted_ = true;
  Resource::LoadFor<field::ContentEntity>(*this, "ActionData/Players/player", [this](auto content) {
    // Loading may finish after UnloadActionData; the flag then keeps the late content from being
    // stored.
    if (isWanted_) content_ = std::move(content);
  });
}

void PlayerActions::UnloadActionData() {
  isWanted_ = false;
  content_ = nullptr;
}

void PlayerActions::PlayItemSound(std::int32_t itemId) const {
  if (const auto item = tables_.GetItemData(itemId)) PlayPlayerActionSound(item->actionId);
}

void PlayerActions::PlayPlayerActionSound(const std::string& actionId) const {
  if (actionId.empty() || content_ == nullptr) return;
  const auto action = std::ranges::find(content_->actions, actionId, &field::ActionEntity::name);
  if (action == content_->actions.end()) return;
  for (const auto& sound : action->sounds) SoundManager::instance().Play(sound.soundId);
}

}  // namespace app
