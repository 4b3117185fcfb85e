#include "app/platform/options.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <cstdio>
#include <functional>
#include <map>
#include <stdexcept>

#include "engine/services/opened_files.h"

namespace app {

const char kUsage[] =
#include "app/platform/usage.txt"  // ./run prints the same file, without building the game
    ;

namespace {

[[noreturn]] void Refuse(const char* name, const char* wanted, const std::string& value) {
  throw std::invalid_argument(fmt::format("{} takes {}, not \"{}\"", name, wanted, value));
}

template <class T>
glm::vec<2, T> Pair(const char* name, const char* wanted, const std::string& value, const char* format) {
  glm::vec<2, T> pair;
  int end = 0;
  if (std::sscanf(value.c_str(), format, &pair.x, &pair.y, &end) != 2 ||
      end != static_cast<int>(value.size())) {
    Refuse(name, wanted, value);
  }
  return pair;
}

engine::GeoPoint Place(const std::string& value) {
  constexpr const char* kWanted = "LAT,LNG in degrees";
  const glm::dvec2 place = Pair<double>("--start", kWanted, value, "%lf,%lf%n");
  if (!(std::abs(place.x) <= 85 && std::abs(place.y) <= 180)) Refuse("--start", kWanted, value);
  return {place.x, place.y};
}

glm::ivec2 WindowSize(const std::string& value) {
  const glm::ivec2 size = Pair<int>("--window", "WIDTHxHEIGHT in pixels", value, "%dx%d%n");
  if (size.x < 200 || size.y < 300 || size.x > 8192 || size.y > 8192) {
    throw std::invalid_argument("--window must be between 200x300 and 8192x8192 pixels");
  }
  return size;
}

float Seconds(const std::string& value) {
  float seconds = 0;
  const char* last = value.data() + value.size();
  const auto [end, error] = std::from_chars(value.data(), last, seconds);
  if (error != std::errc() || end != last || !(seconds > 0)) {
    Refuse("--seconds", "a number above 0", value);
  }
  return seconds;
}

std::filesystem::path Existing(const char* name, const std::string& value) {
  if (!std::filesystem::exists(value)) Refuse(name, "a file that exists", value);
  return value;
}

// Throws an error with advice for the player unless the folder contains `content`.
void RequireFolder(const char* name, const std::filesystem::path& folder, const char* content) {
  if (std::filesystem::exists(folder / content)) return;
  throw std::invalid_argument(
      fmt::format("{} should be a folder with \"{}\" in it, not {}; ./run finds it by itself", name, content,
                  std::filesystem::absolute(folder).string()));
}

}  // namespace

Options ParseOptions(std::span<char* const> words) {
  Options o;
  o.tables = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "masterdata";
  const std::map<std::string, std::function<void(const std::string&)>> known = {
      {"--server", [&](const std::string& v) { o.server = v; }},
      {"--track", [&](const std::string& v) { o.track = v; }},
      {"--gps", [&](const std::string& v) { o.gps = v; }},
      {"--walked", [&](const std::string& v) { o.walked.push_back(Existing("--walked", v)); }},
      {"--start", [&](const std::string& v) { o.start = Place(v); }},
      {"--data-dir",
       [&](const std::string& v) {
         if (std::filesystem::is_regular_file(v)) Refuse("--data-dir", "a folder", v);
         o.dataDir = v;
       }},
      {"--assets", [&](const std::string& v) { o.assets = v; }},
      {"--tables",
       [&](const std::string& v) {
         RequireFolder("--tables", v, "MasterData");
         o.tables = v;
       }},
      {"--window", [&](const std::string& v) { o.window = WindowSize(v); }},
      {"--link", [&](const std::string& v) { o.link = v; }},
      {"--seconds", [&](const std::string& v) { o.seconds = Seconds(v); }},
      {"--screenshot", [&](const std::string& v) { o.screenshot = v; }},
  };
  for (std::size_t i = 0; i < words.size(); ++i) {
    const std::string name = words[i];
    const bool isLast = i + 1 == words.size();
    if (name == "--tools") {
      o.tools = true;
    } else if (name == "--gps" && (isLast || std::string_view(words[i + 1]).starts_with("--"))) {
      o.gps = "";
    } else if (const auto option = known.find(name); option == known.end()) {
      throw std::invalid_argument(fmt::format("there is no option {}; --help lists them", name));
    } else if (isLast) {
      throw std::invalid_argument(fmt::format("{} needs a value", name));
    } else {
      option->second(words[++i]);
    }
  }
  RequireFolder("--assets", o.assets, "japan");
  return o;
}

std::vector<std::string> LinksOf(const Options& options) {
  if (options.walked.empty()) return {options.link};
  std::vector<std::string> links;
  for (const auto& file : options.walked)
    links.push_back(engine::OpenedFile{std::filesystem::absolute(file), options.start}.Link());
  return links;
}

}  // namespace app
