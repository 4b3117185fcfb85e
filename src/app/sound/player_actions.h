#pragma once

#include <memory>
#include <string>

#include "field/actions/action_content.h"
#include "framework/objects/singleton.h"

namespace masterdata {
class Database;
}

namespace app {

// The actions of the player's figure other than walking. They are available from the title until the game is
// torn down. One object of the first scene owns them.
class PlayerActions : public framework::SingletonBehaviour<PlayerActions> {
 public:
  explicit PlayerActions(const masterdata::Database& tables) : tables_(tables) {}

  void LoadActionData();
  void UnloadActionData();
  const field::ContentEntity* playerActionDataContent() const { return content_.get(); }  // null until loaded

  // Plays all sounds of the item's action at the same time.
  void PlayItemSound(std::int32_t itemId) const;
  void PlayPlayerActionSound(const std::string& actionId) const;

 private:
  const masterdata::Database& tables_;
  bool isWanted_ = false;
  std::shared_ptr<const field::ContentEntity> content_;
};

}  // namespace app
