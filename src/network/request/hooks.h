#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "engine/geo/geo_point.h"
#include "framework/objects/call.h"
#include "network/request/network_window.h"
#include "save/account.h"

namespace network {

// Functions and objects that requests need from the layers above. They are set at start-up in one assignment.
struct Hooks {
  save::Account* account = nullptr;  // the player's account, which signs the requests

  // The position of the player's character, and the time of that position in Unix milliseconds.
  struct Location {
    std::optional<engine::GeoPoint> position;
    std::int64_t time = 0;
  };
  std::function<Location()> location;

  std::function<std::string()> language;  // the player's language, "ja" or "en"
  std::function<std::string(const std::string& id)> clientText;

  // Opens the dialog of the type and calls `closed` once, when the player has pressed its button.
  std::function<void(const NetworkWindow::Dialog& dialog, std::function<void()> closed)> showDialog;
  std::function<void()> clearDialogs;
  std::function<void()> hotReset;  // returns to the loading screen
  // Processes the answer to a change that was made in an earlier run of the game. Returns the subject of the
  // notice for the player, or an empty text if the subject stored with the change is right.
  std::function<std::string(framework::Method method, const std::string& path, const std::string& answer)>
      readLateAnswer;
};
inline Hooks hooks;

inline std::string ClientText(const std::string& id) { return framework::CallOr(hooks.clientText, id, id); }

}  // namespace network
