#pragma once

#include <filesystem>
#include <glm/vec2.hpp>
#include <optional>
#include <span>
#include <string>

#include "engine/geo/geo_point.h"

namespace app {

inline constexpr const char* kName = "walkmap";  // of the window and of the player's folders

// What the command line says.
struct Options {
  std::string server = "http://127.0.0.1:8700";  // where the meta file is
  std::filesystem::path dataDir;  // everything the game keeps, in one place; empty: XDG folders
  std::filesystem::path assets = "assets";
  std::filesystem::path tables;           // master data that ships with the game; beside the program
  std::filesystem::path track;            // GPX to walk instead of the arrow keys
  std::optional<std::string> gps;         // HOST:PORT of a gpsd that knows where the player is
  std::filesystem::path walked;           // GPX of a walk with the game closed
  std::optional<engine::GeoPoint> start;  // where to begin, also for ways from abroad
  std::string link;                       // the app was opened with it
  std::optional<glm::ivec2> window;       // its size; else as it was left
  std::filesystem::path screenshot;       // written when the game ends
  float seconds = 0;                      // ends after so long; 0: when the window is closed
};

extern const char kUsage[];

// Throws std::invalid_argument with one sentence.
Options ParseOptions(std::span<char* const> words);

// What the game is opened with, so that one that is open already can take it: a link, or a file.
std::string LinkOf(const Options& options);

}  // namespace app
