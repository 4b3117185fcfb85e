#pragma once

#include <memory>
#include <string>

#include "field/actions/action_content.h"
#include "framework/objects/singleton.h"

namespace masterdata {
class Database;
}

namespace app {

// What the player's figure does besides walking: ready from the title on, until the game is torn down. One
// object of the first scene owns it.
class PlayerActions : public framework::SingletonBehaviour<PlayerActions> {
 public:
  explicit PlayerActions(const masterdata::Database& tables) : tables_(tables) {}

  void LoadActionData();
  void UnloadActionData();
  const field::ContentEntity* playerActionDataContent() const { return content_.get(); }  // none until then

  // All sounds of the action that the item names, at once.
  void PlayItemSound(std::int32_t itemId) const;
  void PlayPlayerActionSound(const std::string& actionId) const;

 private:
  const masterdata::Database& tables_;
  bool isWanted_ = false;
  std::shared_ptr<const field::ContentEntity> content_;
};

}  // namespace app
