#include "app/platform/options.h"

#include <fmt/format.h>

#include <cstdio>
#include <functional>
#include <map>
#include <stdexcept>

namespace App {

const char kUsage[] =
    "usage: walkmap [options]\n"
    "  --server URL         the game server (http://127.0.0.1:8700)\n"
    "  --track FILE.gpx     walk a recorded track instead of the arrow keys\n"
    "  --start LAT,LNG      where to begin without a track\n"
    "  --data-dir DIR       keep settings, save and caches there\n"
    "  --assets DIR         pictures, sounds and texts of the game (assets)\n"
    "  --tables DIR         the game's packed tables (masterdata beside the program)\n"
    "  --window WxH         size of the window (540x960)\n"
    "  --link URL           as if the game had been opened with that link\n"
    "  --seconds N          end after so many seconds\n"
    "  --screenshot FILE    write the last picture as PNG\n";

namespace {

template <class T>
glm::vec<2, T> Pair(const std::string& name, const std::string& value, const char* format) {
  glm::vec<2, T> pair;
  int end = 0;
  if (std::sscanf(value.c_str(), format, &pair.x, &pair.y, &end) != 2 ||
      end != static_cast<int>(value.size())) {
    throw std::invalid_argument(fmt::format("{} doesn't take {}", name, value));
  }
  return pair;
}

}  // namespace

Options ParseOptions(std::span<char* const> words) {
  Options o;
  o.tables = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "masterdata";
  const std::map<std::string, std::function<void(const std::string&)>> known = {
      {"--server", [&](const std::string& v) { o.server = v; }},
      {"--track", [&](const std::string& v) { o.track = v; }},
      {"--start",
       [&](const std::string& v) {
         const auto start = Pair<double>("--start", v, "%lf,%lf%n");
         o.start = {start.x, start.y};
       }},
      {"--data-dir", [&](const std::string& v) { o.dataDir = v; }},
      {"--assets", [&](const std::string& v) { o.assets = v; }},
      {"--tables", [&](const std::string& v) { o.tables = v; }},
      {"--window", [&](const std::string& v) { o.window = Pair<int>("--window", v, "%dx%d%n"); }},
      {"--link", [&](const std::string& v) { o.link = v; }},
      {"--seconds", [&](const std::string& v) { o.seconds = std::stof(v); }},
      {"--screenshot", [&](const std::string& v) { o.screenshot = v; }},
  };
  for (std::size_t i = 0; i < words.size(); i += 2) {
    const auto option = known.find(words[i]);
    if (option == known.end()) throw std::invalid_argument(fmt::format("there is no option {}", words[i]));
    if (i + 1 == words.size()) throw std::invalid_argument(fmt::format("{} needs a value", words[i]));
    option->second(words[i + 1]);
  }
  if (o.window.x < 200 || o.window.y < 300 || o.window.x > 8192 || o.window.y > 8192) {
    throw std::invalid_argument("the window must be between 200x300 and 8192x8192 pixels");
  }
  return o;
}

}  // namespace App
