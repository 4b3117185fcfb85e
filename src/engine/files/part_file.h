#pragma once

#include <sys/types.h>

#include <cstdint>
#include <filesystem>
#include <string_view>

namespace engine {

// A file that is being written. It lies beside its target under a name that ends in kSuffix, and takes the
// target's name only in Commit, so that nobody ever sees half a file. If Commit isn't called, the destructor
// deletes the file. A killed process may leave such files: the owner of the folder removes them with ClearOld
// at the start.
class PartFile {
 public:
  static constexpr std::string_view kSuffix = ".part";

  // Creates missing directories. All operations throw std::system_error if they fail.
  explicit PartFile(const std::filesystem::path& target, mode_t rights = 0644);
  ~PartFile();
  PartFile(const PartFile&) = delete;
  PartFile& operator=(const PartFile&) = delete;

  void Write(std::string_view bytes);
  void Reserve(std::uintmax_t size);  // makes sure that the disk has room for that many bytes
  // Gives the file its final name, after its bytes have reached the disk. Without that wait, a power cut may
  // leave wrong bytes under the right name, so `false` is only for files that are checked when they are read.
  void Commit(bool waitForDisk = true);

  static void ClearOld(const std::filesystem::path& folder);

 private:
  [[noreturn]] void Fail(const char* step) const;

  std::filesystem::path target_, path_;
  int file_ = -1;
};

}  // namespace engine
