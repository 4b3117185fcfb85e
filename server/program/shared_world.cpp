#include "server/program/shared_world.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <stdexcept>
#include <thread>

namespace server {

namespace {

enum Part { kDoor, kServer, kPlayers };  // of the file, a byte each; one at a time stands in the door

void Rest() { std::this_thread::sleep_for(std::chrono::milliseconds(10)); }

struct flock LockOf(Part part, int type) {
  struct flock lock {};
  lock.l_type = static_cast<short>(type);
  lock.l_whence = SEEK_SET;
  lock.l_start = part;
  lock.l_len = 1;
  return lock;
}

bool Try(int file, Part part, int type) {
  const struct flock lock = LockOf(part, type);
  return fcntl(file, F_OFD_SETLK, &lock) == 0;
}

void Wait(int file, Part part, int type) {
  while (!Try(file, part, type)) Rest();
}

int HeldByOthers(int file, Part part) {
  struct flock lock = LockOf(part, F_WRLCK);
  fcntl(file, F_OFD_GETLK, &lock);
  return lock.l_type;
}

}  // namespace

SharedWorld::SharedWorld(const std::filesystem::path& data)
    : path_(data.string() + ".players"), file_(open(path_.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600)) {
  if (!Try(file_, kDoor, F_UNLCK)) throw std::runtime_error("can't lock " + path_.string());
}

SharedWorld::~SharedWorld() { close(file_); }

std::string SharedWorld::Enter(const std::function<void()>& serve) {
  Wait(file_, kDoor, F_WRLCK);
  Wait(file_, kPlayers, F_RDLCK);
  pid_t server = 0;
  if (HeldByOthers(file_, kServer) == F_UNLCK) {
    std::filesystem::resize_file(path_, 0);
    server = fork();
    if (server < 0) throw std::runtime_error("the server can't be started");
    if (server == 0) {
      close(file_);  // its locks are those of the one who plays
      setsid();      // what ends this game from its terminal doesn't end the others
      serve();
      std::exit(0);
    }
  }
  const std::string address = WaitForAddress(server);
  Try(file_, kDoor, F_UNLCK);
  return address;
}

// It is there already where another process has started the server.
std::string SharedWorld::WaitForAddress(pid_t started) const {
  std::string address;
  pid_t server = 0;
  while (!(std::ifstream(path_) >> address >> server)) {
    if (waitpid(started, nullptr, WNOHANG) != 0) throw std::runtime_error("the server didn't start");
    Rest();
  }
  std::error_code error;
  if (!std::filesystem::equivalent(fmt::format("/proc/{}/exe", server), "/proc/self/exe", error))
    throw std::runtime_error(
        "A game of another version is open in the same world. Close it first, or play in a world of your "
        "own: "
        "./run --help tells how.");
  return address;
}

void SharedWorld::Leave() {
  Try(file_, kPlayers, F_UNLCK);
  while (HeldByOthers(file_, kServer) != F_UNLCK && HeldByOthers(file_, kPlayers) != F_RDLCK) Rest();
}

void SharedWorld::Serve() { Wait(file_, kServer, F_WRLCK); }

void SharedWorld::Tell(const std::string& address) {
  std::ofstream(path_) << fmt::format("{} {}\n", address, getpid());
}

bool SharedWorld::IsDeserted() { return Try(file_, kPlayers, F_WRLCK); }

}  // namespace server
