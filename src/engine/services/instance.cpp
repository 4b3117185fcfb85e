#include "engine/services/instance.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <thread>

#include "engine/files/files.h"

namespace engine {

namespace {

constexpr const char* kLink = "opened-with";

// Removes a file, and returns whether that worked. A link whose file can't be removed must be ignored, or it
// would be opened again and again.
bool Removed(const std::filesystem::path& file) {
  std::error_code error;
  return std::filesystem::remove(file, error);
}

}  // namespace

// Locks the folder. The system releases the lock when the process ends for any reason. If no lock is
// available, the game runs without it.
Instance::Instance(std::filesystem::path folder)
    : folder_(std::move(folder)),
      lock_(open((folder_ / "running").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600)),
      isFirst_(flock(lock_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) {
  if (isFirst_) Removed(folder_ / kLink);  // a link from an earlier session is out of date
}

Instance::~Instance() {
  if (lock_ >= 0) close(lock_);
}

// Leaves a link for the first game. Before that, waits up to ten seconds until the previous link was taken,
// so that it isn't overwritten.
bool Instance::HandOver(const std::string& link) const {
  using namespace std::chrono_literals;
  const int turn = open(folder_.c_str(), O_RDONLY | O_CLOEXEC);
  flock(turn, LOCK_EX);
  std::error_code ignored;
  for (int looks = 500; looks > 0 && std::filesystem::exists(folder_ / kLink, ignored); --looks)
    std::this_thread::sleep_for(20ms);
  const bool isWritten = WriteFile(folder_ / kLink, link);
  if (turn >= 0) close(turn);
  return isWritten;
}

std::optional<std::string> Instance::TakeLink() const {
  auto link = ReadFile(folder_ / kLink);
  if (link && !Removed(folder_ / kLink)) link.reset();
  return link;
}

}  // namespace engine
