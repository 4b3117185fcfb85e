#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "network/request/shared_records.h"

namespace network::services {

// Functions of the layers above that the services call. They are set at start-up in one assignment, so that
// none is forgotten.
struct GameHooks {
  std::function<void(const records::BadgeCountResult& badge)>
      reflectBadgeCount;  // updates the counts in the state of the game
  // Shows a message of the server above a single OK button.
  std::function<void(const std::string& message)> showMessage;
  std::function<std::string(std::int32_t textId)> serverText;  // a master text in the player's language
  // Called when a change from an earlier run of the game has succeeded.
  std::function<void(const records::Note& note)> onNoteSaved, onNoteDeleted;
  std::function<void()> onThingBought;  // called after a purchase for walk stones
  std::function<std::string(const std::string& names)> placeOfBlock;  // place name in the player's language
};
inline GameHooks gameHooks;

}  // namespace network::services
