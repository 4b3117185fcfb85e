// walkmap-server: runs the local game server until it is interrupted.
#include <fmt/format.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "server/game_server.h"
#include "server/program/shared_world.h"

namespace {

constexpr char kUsage[] =
    "usage: walkmap-server [options] [-- GAME [its options]]\n"
    "  --port N          port on 127.0.0.1; 0 picks a free one (8700)\n"
    "  --data FILE       keeps accounts, players and the painted map (in memory)\n"
    "  --masterdata DIR  folder of the packed master data (none)\n"
    "  --sounds DIR      folder of the sound packs (assets/sound/packs)\n"
    "  --log FILE        one line a request; - for the standard output (-)\n"
    "  --gifts           gives developers whatever they ask for\n"
    "With a GAME it starts that with the server's address as --server. All games with the same --data share "
    "one\n"
    "server, which ends with the last of them.\n";

// Blocks the signals, so that they can be waited for. New threads and processes inherit this.
void Block(const sigset_t& signals) { pthread_sigmask(SIG_BLOCK, &signals, nullptr); }

using GameServer = std::unique_ptr<server::GameServer>;

GameServer OpenAt(int port, server::Settings settings) {
  settings.port = port;
  return std::make_unique<server::GameServer>(settings);
}

// Opens the server at the given port, or at another one if that is taken.
GameServer OpenNear(int port, const server::Settings& settings) {
  try {
    return OpenAt(port, settings);
  } catch (const std::runtime_error&) {
    return OpenAt(settings.port, settings);
  }
}

void Serve(const server::Settings& settings, int port, bool isKnown, const sigset_t& signals) {
  Block(signals);
  server::SharedWorld world(settings.data);
  world.TakePlace();
  const int only = isKnown ? port : settings.port;
  const GameServer server = only != 0 ? OpenAt(only, settings) : OpenNear(port, settings);
  world.Tell(server->address());
  constexpr timespec kTick{.tv_sec = 0, .tv_nsec = 100'000'000};
  while (sigtimedwait(&signals, nullptr, &kTick) < 0 && !world.IsDeserted()) {
  }
}

// Starts the game. The system sends it a signal when this process ends for any reason.
pid_t Start(char** game, std::string address) {
  char option[] = "--server";
  std::vector<char*> words{*game, option, address.data()};
  while (*game != nullptr) words.push_back(*++game);
  const pid_t parent = getpid(), child = fork();
  if (child < 0) throw std::runtime_error("the game can't be started");
  if (child != 0) return child;
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  sigset_t none;
  sigemptyset(&none);
  sigprocmask(SIG_SETMASK, &none, nullptr);
  if (getppid() == parent) execv(words[0], words.data());
  _exit(127);
}

// Waits until the game has ended. Until then, it may need the server to save something, so `keepServer` is
// called regularly to restart it if necessary.
int WaitFor(pid_t game, const sigset_t& signals, const std::function<void()>& keepServer) {
  constexpr timespec kSecond{.tv_sec = 1, .tv_nsec = 0};
  int status = 0;
  while (waitpid(game, &status, WNOHANG) == 0) {
    const int signal = sigtimedwait(&signals, nullptr, &kSecond);
    if (signal < 0) keepServer();
    if (signal > 0 && signal != SIGCHLD) kill(game, SIGTERM);
  }
  return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

int Play(char** game, const server::Settings& settings, const sigset_t& signals) {
  server::SharedWorld world(settings.data);
  const auto serve = [&](int port, bool isKnown) { Serve(settings, port, isKnown, signals); };
  const std::string address = world.Enter(serve);
  Block(signals);
  std::string told;  // the last message, which isn't repeated
  const auto keepServer = [&] {
    try {
      world.KeepServer(address, serve);
    } catch (const std::exception& error) {
      if (std::exchange(told, error.what()) != error.what()) fmt::print(stderr, "{}\n", error.what());
    }
  };
  const int status = WaitFor(Start(game, address), signals, keepServer);
  world.Leave();
  return status;
}

}  // namespace

int main(int count, char** words) {
  server::Settings settings{
      .port = 8700, .data = {}, .masterdata = {}, .sounds = "assets/sound/packs", .log = "-"};
  char** game = nullptr;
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
    } else if (name == "--" && has_value) {
      game = words + i + 1;
      break;
    } else {
      fmt::print(stderr, "{} is no option, or lacks its value\n{}", name, kUsage);
      return 2;
    }
  }

  if (game != nullptr && settings.data.empty()) {
    fmt::print(stderr, "a GAME needs --data\n");
    return 2;
  }

  struct sigaction ofChildren{};
  ofChildren.sa_flags = SA_NOCLDSTOP;  // signals only when a process ends
  sigaction(SIGCHLD, &ofChildren, nullptr);
  sigset_t signals;
  sigemptyset(&signals);
  for (const int signal : {SIGHUP, SIGINT, SIGTERM, SIGCHLD}) sigaddset(&signals, signal);
  try {
    if (game != nullptr) return Play(game, settings, signals);
    Block(signals);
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
