// walkmap-server: the local game server, until it is interrupted.
#include <fmt/format.h>

#include <csignal>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <map>
#include <string_view>

#include "server/game_server.h"

namespace {

constexpr char kUsage[] =
    "usage: walkmap-server [--port N] [--data FILE] [--masterdata DIR] [--log FILE] [--gifts]\n"
    "  --port N          port on 127.0.0.1; 0 picks a free one (8700)\n"
    "  --data FILE       keeps accounts, players and the painted map (in memory)\n"
    "  --masterdata DIR  folder of the packed master data (none)\n"
    "  --sounds DIR      folder of the sound packs (assets/sound/packs)\n"
    "  --log FILE        one line a request; - for the standard output (-)\n"
    "  --gifts           gives developers whatever they ask for\n";

}  // namespace

int main(int count, char** words) {
  server::Settings settings{
      .port = 8700, .data = {}, .masterdata = {}, .sounds = "assets/sound/packs", .log = "-"};
  const std::map<std::string_view, std::filesystem::path*> paths = {{"--data", &settings.data},
                                                                    {"--masterdata", &settings.masterdata},
                                                                    {"--sounds", &settings.sounds},
                                                                    {"--log", &settings.log}};
  for (int i = 1; i < count; ++i) {
    const std::string_view name = words[i];
    const auto path = paths.find(name);
    const bool has_value = i + 1 < count;
    if (name == "--help") {
      fmt::print(kUsage);
      return 0;
    } else if (name == "--gifts") {
      settings.gifts = true;
    } else if (name == "--port" && has_value) {
      settings.port = std::atoi(words[++i]);
    } else if (path != paths.end() && has_value) {
      *path->second = words[++i];
    } else {
      fmt::print(stderr, "{} is no option, or lacks its value\n{}", name, kUsage);
      return 2;
    }
  }

  sigset_t signals;
  sigemptyset(&signals);
  sigaddset(&signals, SIGINT);
  sigaddset(&signals, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);  // before the server's threads start: they inherit it
  try {
    const server::GameServer server(settings);
    fmt::print("{}\n", server.address());
    std::fflush(stdout);
    int signal = 0;
    sigwait(&signals, &signal);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
