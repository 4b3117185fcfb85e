#pragma once

#include <atomic>
#include <filesystem>
#include <memory>
#include <string>

namespace framework {

// Reads a whole file into memory on another thread. The result may be used once isDone returns true.
class FileRead {
 public:
  static std::shared_ptr<FileRead> Start(std::filesystem::path path);

  bool isDone() const { return done_.load(std::memory_order_acquire); }
  std::string data;
  std::string error;  // empty if the file was read

 private:
  void Run(const std::filesystem::path& path);
  std::atomic<bool> done_ = false;
};

}  // namespace framework
