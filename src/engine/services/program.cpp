#include "engine/services/program.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <thread>

extern char** environ;

namespace engine {

namespace {

// The child's id, or 0. Its output goes to `output` where that is a file, else nowhere.
pid_t Spawn(const std::vector<std::string>& arguments, int output) {
  std::vector<char*> argv;
  for (const std::string& a : arguments) argv.push_back(const_cast<char*>(a.c_str()));
  argv.push_back(nullptr);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
  if (output >= 0) {
    posix_spawn_file_actions_adddup2(&files, output, STDOUT_FILENO);
  } else {
    posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
  }
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  pid_t child = 0;
  const int error = posix_spawnp(&child, argv[0], &files, nullptr, argv.data(), environ);
  posix_spawn_file_actions_destroy(&files);
  return error == 0 ? child : 0;
}

int WaitFor(pid_t child) {
  int status = -1;
  while (waitpid(child, &status, 0) < 0 && errno == EINTR) continue;
  return status;
}

}  // namespace

bool StartProgram(const std::vector<std::string>& arguments) {
  const pid_t child = Spawn(arguments, -1);
  if (child == 0) return false;
  std::thread([child] { WaitFor(child); }).detach();  // a browser may stay open longer than the game
  return true;
}

ProgramResult RunProgram(const std::vector<std::string>& arguments) {
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0) return {};
  const pid_t child = Spawn(arguments, ends[1]);
  close(ends[1]);
  ProgramResult result;
  char piece[4096];
  while (child != 0) {
    const ssize_t size = read(ends[0], piece, sizeof piece);
    if (size < 0 && errno == EINTR) continue;
    if (size <= 0) break;
    result.output.append(piece, static_cast<std::size_t>(size));
  }
  close(ends[0]);
  result.accepted = child != 0 && WaitFor(child) == 0;
  return result;
}

}  // namespace engine
