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

// What the requests need of the layers above them, filled at start-up in one assignment: the compiler then
// asks for each.
struct Hooks {
  save::Account* account = nullptr;  // who asks: signs the requests

  // Where the player's character stands, and when the device was there in Unix milliseconds.
  struct Location {
    std::optional<engine::GeoPoint> position;
    std::int64_t time = 0;
  };
  std::function<Location()> location;

  std::function<std::string()> language;  // "ja" or "en": what the player reads
  std::function<std::string(const std::string& id)> clientText;

  // Opens the dialog of the type and calls `closed` once, when the player has pressed its button.
  std::function<void(const NetworkWindow::Dialog& dialog, std::function<void()> closed)> showDialog;
  std::function<void()> clearDialogs;
  std::function<void()> hotReset;  // back to the loading screen
  // For a change that an earlier run of the game has asked for: brings the answer to it into the game, and
  // gives back what the player reads as its subject; nothing where the one it was kept with is right.
  std::function<std::string(framework::Method method, const std::string& path, const std::string& answer)>
      readLateAnswer;
};
inline Hooks hooks;

inline std::string ClientText(const std::string& id) { return framework::CallOr(hooks.clientText, id, id); }

}  // namespace network
