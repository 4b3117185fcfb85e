#include <gtest/gtest.h>
#include <httplib.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "tests/engine/services/temp_folder.h"
#include "tests/server/player_client.h"

namespace {

// Runs the server program with a game. The program, the game and the server keep the same pipe open.
struct Play {
  explicit Play(const engine::TempFolder& folder) {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return;
    output = ends[0];
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    const std::string data = folder / "world.db";
    const char* words[] = {
        SERVER_PROGRAM,          "--port", "0", "--log", "/dev/null", "--data", data.c_str(), "--",
        FIXTURES "/silent_game", nullptr};
    posix_spawn(&program, words[0], &actions, nullptr, const_cast<char**>(words), environ);
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
    std::istringstream(Read()) >> game >> address;
    if (game <= 0) throw std::runtime_error("no game has begun");  // killing process 0 would end all tests
  }
  ~Play() {
    close(output);
    if (program > 0) {
      kill(program, SIGKILL);
      waitpid(program, nullptr, 0);
    }
  }

  // Returns the next output, or an empty string once all processes have ended.
  std::string Read() const {
    constexpr int kPatience = 60'000;  // milliseconds
    pollfd line{.fd = output, .events = POLLIN, .revents = 0};
    if (poll(&line, 1, kPatience) != 1) return "nothing happens";
    char text[100];
    return std::string(text, size_t(std::max<ssize_t>(0, read(output, text, sizeof text))));
  }

  int output = -1;
  pid_t program = 0, game = 0;
  std::string address;
};

int PortOf(const std::string& address) { return std::stoi(address.substr(address.rfind(':') + 1)); }

TEST(Program, ServerAndGameEndWithEachOther) {
  for (const int signal : {SIGTERM, SIGKILL}) {
    for (pid_t Play::* const first : {&Play::program, &Play::game}) {
      const engine::TempFolder folder;
      const Play play(folder);
      kill(play.*first, signal);
      EXPECT_EQ(play.Read(), "") << signal << (first == &Play::game ? " to the game" : " to the program");
    }
  }
}

TEST(Program, GamesInOneWorldShareTheServerUntilTheLastEnds) {
  const engine::TempFolder folder, other;
  const Play first(folder), second(folder), elsewhere(other);
  EXPECT_EQ(first.address, second.address);
  EXPECT_NE(first.address, elsewhere.address);
  const auto player = [&] {
    PlayerClient client(PortOf(second.address));
    client.Register("AA");
    client.CreatePlayer("Ren");
    return client.Get("/my/appeals");
  };
  kill(first.game, SIGTERM);
  waitpid(first.program, nullptr, 0);
  EXPECT_EQ(player().status, 200);
  kill(second.game, SIGTERM);
  EXPECT_EQ(second.Read(), "");
  EXPECT_EQ(first.Read(), "");
  const Play next(folder);  // another game can start a server immediately
}

// Devices cache the map under the server's address, so the server keeps its port if possible.
TEST(Program, ServerComesBackWhereItWasLastTimeUnlessThatIsTaken) {
  const engine::TempFolder folder;
  const auto play = [&] {
    const Play once(folder);
    kill(once.game, SIGTERM);
    EXPECT_EQ(once.Read(), "");
    return once.address;
  };
  const std::string first = play();
  EXPECT_EQ(play(), first);
  httplib::Server other;
  ASSERT_TRUE(other.bind_to_port("127.0.0.1", PortOf(first)));
  const std::string elsewhere = play();
  EXPECT_NE(elsewhere, first);
  EXPECT_EQ(play(), elsewhere);
  std::ofstream(folder / "world.db.players") << "no address";
  EXPECT_TRUE(play().starts_with("http://127.0.0.1:"));
}

// A server that was killed restarts on the same port, as open games know no other address.
TEST(Program, KilledServerComesBackWhereItWas) {
  const engine::TempFolder folder;
  const Play first(folder), second(folder);
  const int port = PortOf(first.address);
  for (int time = 0; time < 2; ++time) {
    std::string address;
    pid_t server = 0;
    std::ifstream(folder / "world.db.players") >> address >> server;
    ASSERT_GT(server, 0);
    kill(server, SIGKILL);
    httplib::Client client("127.0.0.1", port);
    constexpr int kTries = 1000;  // ends the test after about a minute
    int tries = 0;
    while (!client.Get("/meta/data.json") && ++tries < kTries)
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_LT(tries, kTries);
  }
  kill(second.game, SIGTERM);
  kill(first.game, SIGTERM);
  EXPECT_EQ(first.Read(), "") << "its server ends with the games, too";
}

}  // namespace
