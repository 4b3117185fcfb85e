#include "engine/files/part_file.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>

#include <atomic>
#include <system_error>

namespace engine {

PartFile::PartFile(const std::filesystem::path& target, mode_t rights) : target_(target) {
  static std::atomic<unsigned> count = 0;
  path_ = target_;
  path_ += fmt::format(".{}-{}{}", ::getpid(), ++count, kSuffix);
  if (target_.has_parent_path()) std::filesystem::create_directories(target_.parent_path());
  file_ = ::open(path_.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_NOFOLLOW | O_CLOEXEC, rights);
  if (file_ < 0) Fail("create");
}

PartFile::~PartFile() {
  if (file_ < 0) return;
  ::close(file_);
  ::unlink(path_.c_str());
}

void PartFile::Write(std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = ::write(file_, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written < 0) Fail("write");
    bytes.remove_prefix(static_cast<std::size_t>(written));
  }
}

void PartFile::Reserve(std::uintmax_t size) {
  errno = ::posix_fallocate(file_, 0, static_cast<off_t>(size));
  if (errno != 0) Fail("reserve");
}

void PartFile::Commit(bool waitForDisk) {
  if (waitForDisk && ::fdatasync(file_) != 0) Fail("flush");
  if (::rename(path_.c_str(), target_.c_str()) != 0) Fail("name");
  ::close(file_);
  file_ = -1;
}

void PartFile::ClearOld(const std::filesystem::path& folder) {
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
    if (entry.path().native().ends_with(kSuffix)) std::filesystem::remove(entry, error);
  }
}

void PartFile::Fail(const char* step) const {
  throw std::system_error(errno, std::generic_category(), fmt::format("can't {} {}", step, target_.string()));
}

}  // namespace engine
