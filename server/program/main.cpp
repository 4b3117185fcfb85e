// walkmap-server: the local game server, until it is interrupted.
#include <fmt/format.h>

#include <csignal>
#include <cstdlib>
#include <exception>
#include <string>

#include "server/game_server.h"

namespace {

constexpr char kUsage[] =
    "usage: walkmap-server [--port N] [--data FILE] [--masterdata DIR] [--log FILE]\n"
    "  --port N          port on 127.0.0.1; 0 picks a free one (8700)\n"
    "  --data FILE       keeps accounts, players and the painted map (in memory)\n"
    "  --masterdata DIR  folder of the packed master data (none)\n"
    "  --sounds DIR      folder of the sound packs (assets/sound/packs)\n"
    "  --log FILE        one line a request; - for the standard output (-)\n";

}  // namespace

int main(int count, char** words) {
  server::Settings settings{
      .port = 8700, .data = {}, .masterdata = {}, .sounds = "assets/sound/packs", .log = "-"};
  for (int i = 1; i < count; i += 2) {
    const std::string name = words[i], value = i + 1 < count ? words[i + 1] : "";
    if (value.empty()) {
      fmt::print(name == "--help" ? stdout : stderr, kUsage);
      return name == "--help" ? 0 : 2;
    }
    if (name == "--port") {
      settings.port = std::atoi(value.c_str());
    } else if (name == "--data") {
      settings.data = value;
    } else if (name == "--masterdata") {
      settings.masterdata = value;
    } else if (name == "--sounds") {
      settings.sounds = value;
    } else if (name == "--log") {
      settings.log = value;
    } else {
      fmt::print(stderr, "unknown option {}\n{}", name, kUsage);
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
