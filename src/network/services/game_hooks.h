#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "network/request/shared_records.h"

namespace network::services {

// What the services tell the layers above them, or ask of them, filled at start-up in one assignment: the
// compiler then asks for each.
struct GameHooks {
  std::function<void(const records::BadgeCountResult& badge)>
      reflectBadgeCount;  // into the state of the game
  // The server's own words, above a single OK button.
  std::function<void(const std::string& message)> showMessage;
  std::function<std::string(std::int32_t textId)> serverText;  // a master text in the player's language
  // What an earlier run of the game has asked for has been done.
  std::function<void(const records::Note& note)> onNoteSaved, onNoteDeleted;
  std::function<void()> onThingBought;                                // for walk stones
  std::function<std::string(const std::string& names)> placeOfBlock;  // as the player reads it
};
inline GameHooks gameHooks;

}  // namespace network::services
