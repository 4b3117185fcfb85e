#include "server/program/shared_world.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <memory>
#include <stdexcept>
#include <system_error>
#include <thread>

namespace server {

namespace {

enum Part { kDoor, kServer, kPlayers };  // bytes of the file to lock; only one process at a time holds kDoor

void Rest() { std::this_thread::sleep_for(std::chrono::milliseconds(10)); }

struct flock LockOf(Part part, int type) {
  struct flock lock{};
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

int PortOf(const std::string& address) { return std::atoi(address.c_str() + (address.rfind(':') + 1)); }

}  // namespace

SharedWorld::SharedWorld(const std::filesystem::path& data)
    : path_(data.string() + ".players"), file_(open(path_.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600)) {
  if (file_ < 0 || !Try(file_, kDoor, F_UNLCK))
    throw std::system_error(errno, std::generic_category(), "can't open " + path_.string());
}

SharedWorld::~SharedWorld() { close(file_); }

std::string SharedWorld::Enter(const Serve& serve) {
  Wait(file_, kDoor, F_WRLCK);
  Wait(file_, kPlayers, F_RDLCK);
  const std::string address = HasServer() ? WaitForAddress(0) : Start(serve, LastPort(), false);
  Try(file_, kDoor, F_UNLCK);
  return address;
}

void SharedWorld::KeepServer(const std::string& address, const Serve& serve) {
  if (HasServer() || !Try(file_, kDoor, F_WRLCK)) return;
  const std::shared_ptr<void> leave(nullptr, [this](void*) { Try(file_, kDoor, F_UNLCK); });
  if (!HasServer()) Start(serve, PortOf(address), true);
}

bool SharedWorld::HasServer() const { return HeldByOthers(file_, kServer) != F_UNLCK; }

int SharedWorld::LastPort() const {
  std::string address;
  std::ifstream(path_) >> address;
  return PortOf(address);
}

std::string SharedWorld::Start(const Serve& serve, int port, bool isKnown) {
  constexpr std::uintmax_t kLeastRoom = 1 << 20;  // bytes; ten times the size of a new world
  if (std::filesystem::space(path_).available < kLeastRoom)
    throw std::runtime_error("There is no room left for the world in " + path_.parent_path().string());
  std::filesystem::resize_file(path_, 0);
  const pid_t server = fork();
  if (server < 0) throw std::runtime_error("the server can't be started");
  if (server == 0) {
    close(file_);  // otherwise the player's locks would last as long as the server
    setsid();      // ending this game from its terminal must not stop the server
    int status = 0;
    try {
      serve(port, isKnown);
    } catch (const std::exception& error) {
      fmt::print(stderr, "{}\n", error.what());
      status = 1;
    }
    std::exit(status);
  }
  return WaitForAddress(server);
}

// Waits until the server has written its address. Another process may have started the server.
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
  while (HasServer() && HeldByOthers(file_, kPlayers) != F_RDLCK) Rest();
}

void SharedWorld::TakePlace() { Wait(file_, kServer, F_WRLCK); }

void SharedWorld::Tell(const std::string& address) {
  std::ofstream file(path_);
  file << fmt::format("{} {}\n", address, getpid()) << std::flush;
  if (!file) throw std::system_error(errno, std::generic_category(), "can't write " + path_.string());
}

bool SharedWorld::IsDeserted() { return Try(file_, kPlayers, F_WRLCK); }

}  // namespace server
