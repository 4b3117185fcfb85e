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

// Also false where nothing can be removed: then there is no link to follow either, or it would come again
// and again.
bool Removed(const std::filesystem::path& file) {
  std::error_code error;
  return std::filesystem::remove(file, error);
}

}  // namespace

// The system lets go of the lock when the process ends, however it does. Where none can be had, the game
// runs.
Instance::Instance(std::filesystem::path folder)
    : folder_(std::move(folder)),
      lock_(open((folder_ / "running").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600)),
      isFirst_(flock(lock_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) {
  if (isFirst_) Removed(folder_ / kLink);  // nobody was there to follow it
}

Instance::~Instance() {
  if (lock_ >= 0) close(lock_);
}

// Links go one after the other: each waits until the one before it was taken, or nobody takes any.
void Instance::HandOver(const std::string& link) const {
  using namespace std::chrono_literals;
  const int turn = open(folder_.c_str(), O_RDONLY | O_CLOEXEC);
  flock(turn, LOCK_EX);
  std::error_code ignored;
  for (int looks = 500; looks > 0 && std::filesystem::exists(folder_ / kLink, ignored); --looks)
    std::this_thread::sleep_for(20ms);
  WriteFile(folder_ / kLink, link);
  if (turn >= 0) close(turn);
}

std::optional<std::string> Instance::TakeLink() const {
  auto link = ReadFile(folder_ / kLink);
  if (link && !Removed(folder_ / kLink)) link.reset();
  return link;
}

}  // namespace engine
