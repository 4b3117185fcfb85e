#include "framework/http/file_read.h"

#include <fmt/format.h>

#include <condition_variable>
#include <deque>
#include <fstream>
#include <mutex>
#include <thread>
#include <utility>

namespace Fwk::Network {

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
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  const std::streamoff size = file.tellg();
  if (size < 0) {
    error = "can't open " + path.string();
  } else if (size > kMaxSize) {
    error = fmt::format("{} is too large: {} bytes", path.string(), size);
  } else {
    data.resize(static_cast<std::size_t>(size));
    if (!file.seekg(0).read(data.data(), size)) error = "can't read " + path.string();
  }
  done_.store(true, std::memory_order_release);
}

}  // namespace Fwk::Network
