#pragma once

#include <filesystem>
#include <glm/vec2.hpp>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/geo/geo_point.h"

namespace app {

inline constexpr const char* kName = "walkmap";  // name of the window and of the player's folders

// Where a new player starts: at the old canal of Kurashiki.
inline constexpr engine::GeoPoint kHomeTown{34.59608, 133.77165};

// The options of the command line.
struct Options {
  std::string server = "http://127.0.0.1:8700";  // address of the meta file
  std::filesystem::path dataDir;  // folder for everything that the game stores; empty: XDG folders
  std::filesystem::path assets = "assets";
  std::filesystem::path tables;    // master data that ships with the game; by default beside the program
  std::filesystem::path track;     // GPX file to walk along instead of using the arrow keys
  std::optional<std::string> gps;  // HOST:PORT of a gpsd that provides the position
  std::vector<std::filesystem::path> walked;  // GPX files of walks that were recorded without the game
  std::optional<engine::GeoPoint> start;      // where the player, or the walk in `walked`, starts on the map
  std::string link;                           // link that opens the app
  std::optional<glm::ivec2> window;           // size of the window; by default that of the last run
  std::filesystem::path screenshot;           // file for a picture that is taken when the game ends
  float seconds = 0;                          // how long the game runs; 0: until the window is closed
  bool tools = false;                         // whether F1 opens the developers' tools
};

extern const char kUsage[];

// Throws std::invalid_argument with a message for the player.
Options ParseOptions(std::span<char* const> words);

// Returns what a second start passes to the game that is already open: a link, or files. At least an empty
// one.
std::vector<std::string> LinksOf(const Options& options);

}  // namespace app
