#pragma once

#include <sys/types.h>

#include <cstdint>
#include <filesystem>
#include <string_view>

namespace engine {

// A file being written. It grows beside its target under a name that ends in kSuffix and takes the target's
// name only in Commit, so nobody ever sees half a file. Dropped before that, it leaves nothing. What a killed
// process left is known by its suffix, and whoever owns the folder clears it at the start.
class PartFile {
 public:
  static constexpr std::string_view kSuffix = ".part";

  // Creates missing directories. All operations throw std::system_error when the disk refuses.
  explicit PartFile(const std::filesystem::path& target, mode_t rights = 0644);
  ~PartFile();
  PartFile(const PartFile&) = delete;
  PartFile& operator=(const PartFile&) = delete;

  void Write(std::string_view bytes);
  void Reserve(std::uintmax_t size);  // so many bytes have room from now on
  // Waits until the disk has it. Without that, a power cut may leave a file of the right name with wrong
  // bytes: for files that are checked when they are read.
  void Commit(bool waitForDisk = true);

  static void ClearOld(const std::filesystem::path& folder);

 private:
  [[noreturn]] void Fail(const char* step) const;

  std::filesystem::path target_, path_;
  int file_ = -1;
};

}  // namespace engine
