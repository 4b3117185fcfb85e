#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Archive reads a sound pack: several files in one, in the plain tar format, so that "tar tf" lists them. The
// files are read in place; nothing is ever unpacked to the disk.
class Archive {
 public:
  // Throws std::runtime_error with the reason when the file isn't a complete archive.
  explicit Archive(std::filesystem::path path);

  std::optional<std::string> Read(std::string_view name) const;

 private:
  struct Part {
    std::uint64_t offset, size;
  };
  std::filesystem::path path_;
  std::map<std::string, Part, std::less<>> parts_;
};

// Returns the bytes of an archive with these files, by name. A name has at most 100 bytes.
std::string PackArchive(const std::map<std::string, std::string>& files);

}  // namespace engine
