#include "framework/http/file_read.h"

#include <utility>

#include "engine/files/files.h"
#include "framework/threads/thread_pool.h"

namespace framework {

std::shared_ptr<FileRead> FileRead::Start(std::filesystem::path path) {
  static ThreadPool reader(1);  // one thread, so that files are read in the order of the requests
  auto read = std::make_shared<FileRead>();
  reader.AddJob([read, path = std::move(path)] { read->Run(path); });
  return read;
}

void FileRead::Run(const std::filesystem::path& path) {
  if (auto bytes = engine::ReadFile(path)) {
    data = std::move(*bytes);
  } else {
    error = "can't open " + path.string();
  }
  done_.store(true, std::memory_order_release);
}

}  // namespace framework
