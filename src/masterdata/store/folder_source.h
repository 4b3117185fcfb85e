#pragma once

#include <filesystem>
#include <optional>

#include "masterdata/store/table_source.h"

namespace App::Data {

// Reads tables from a folder, at once.
class FolderSource : public TableSource {
 public:
  explicit FolderSource(std::filesystem::path folder) : folder_(std::move(folder)) {}

  void Fetch(const std::string& file, OnFinish onFinish, OnError onError) override;
  void Forget(const std::string&) override {}

  // None when there is no such file.
  std::optional<std::string> Read(const std::string& file) const;

 private:
  std::filesystem::path folder_;
};

}  // namespace App::Data
