#include "framework/http/file_read.h"

#include <fmt/format.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/files/files.h"

namespace framework {

// The one thread that reads files, in the order in which they were asked for.
class FileReader {
 public:
  static FileReader& instance() {
    static FileReader reader;
    return reader;
  }
  void Add(std::shared_ptr<FileRead> read, std::filesystem::path path) {
    {
      std::lock_guard lock(mutex_);
      waiting_.emplace_back(std::move(read), std::move(path));
    }
    changed_.notify_one();
  }

 private:
  void Run(std::stop_token stop) {
    std::unique_lock lock(mutex_);
    while (changed_.wait(lock, stop, [this] { return !waiting_.empty(); })) {
      const auto [read, path] = std::move(waiting_.front());
      waiting_.pop_front();
      lock.unlock();
      read->Run(path);
      lock.lock();
    }
  }

  std::mutex mutex_;
  std::condition_variable_any changed_;
  std::deque<std::pair<std::shared_ptr<FileRead>, std::filesystem::path>> waiting_;
  std::jthread thread_{[this](std::stop_token stop) { Run(stop); }};
};

std::shared_ptr<FileRead> FileRead::Start(std::filesystem::path path) {
  auto read = std::make_shared<FileRead>();
  FileReader::instance().Add(read, std::move(path));
  return read;
}

void FileRead::Run(const std::filesystem::path& path) {
  std::error_code missing;
  const std::uintmax_t size = std::filesystem::file_size(path, missing);
  if (!missing && size > kMaxSize) {
    error = fmt::format("{} is too large: {} bytes", path.string(), size);
  } else if (auto bytes = engine::ReadFile(path)) {
    data = std::move(*bytes);
  } else {
    error = "can't open " + path.string();
  }
  done_.store(true, std::memory_order_release);
}

}  // namespace framework
