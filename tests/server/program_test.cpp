#include <gtest/gtest.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>

namespace {

// The server's program with a game. Both hold the same pipe open.
struct Pair {
  Pair() {
    int ends[2];
    if (pipe(ends) != 0) return;
    output = ends[0];
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    posix_spawn_file_actions_addclose(&actions, ends[0]);
    posix_spawn_file_actions_addclose(&actions, ends[1]);
    const char* words[] = {SERVER_PROGRAM,          "--port", "0", "--log", "/dev/null", "--",
                           FIXTURES "/silent_game", nullptr};
    posix_spawn(&server, words[0], &actions, nullptr, const_cast<char**>(words), environ);
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
    game = std::atoi(Read().c_str());
  }
  ~Pair() {
    close(output);
    if (server > 0) {
      kill(server, SIGKILL);
      waitpid(server, nullptr, 0);
    }
  }

  // What they say next; empty once both have ended.
  std::string Read() const {
    constexpr int kPatience = 5000;  // milliseconds
    pollfd line{.fd = output, .events = POLLIN, .revents = 0};
    if (poll(&line, 1, kPatience) != 1) return "nothing happens";
    char text[100];
    return std::string(text, size_t(std::max<ssize_t>(0, read(output, text, sizeof text))));
  }

  int output = -1;
  pid_t server = 0, game = 0;
};

TEST(Program, ServerAndGameEndWithEachOther) {
  for (const int signal : {SIGTERM, SIGKILL}) {
    for (pid_t Pair::*const first : {&Pair::server, &Pair::game}) {
      const Pair pair;
      ASSERT_GT(pair.game, 0);
      kill(pair.*first, signal);
      EXPECT_EQ(pair.Read(), "") << signal << (first == &Pair::game ? " to the game" : " to the server");
    }
  }
}

}  // namespace
