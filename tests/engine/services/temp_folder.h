#pragma once

#include <stdlib.h>

#include <filesystem>
#include <stdexcept>
#include <string>

namespace engine {

// A temporary folder, which is deleted at the end of the test.
struct TempFolder {
  TempFolder() {
    std::string name = std::filesystem::temp_directory_path() / "services-test-XXXXXX";
    if (mkdtemp(name.data()) == nullptr) throw std::runtime_error("can't create " + name);
    path = name;
  }
  ~TempFolder() {
    // A download that ends meanwhile may remove its own file, which makes the deletion fail.
    std::error_code error;
    for (int attempt = 0; attempt < 10 && (std::filesystem::remove_all(path, error), error); ++attempt) {
    }
  }
  TempFolder(const TempFolder&) = delete;
  std::filesystem::path operator/(const std::string& name) const { return path / name; }

  std::filesystem::path path;
};

}  // namespace engine
