#pragma once

#include <filesystem>
#include <optional>

#include "masterdata/forms/local_binary.h"
#include "masterdata/store/table.h"
#include "masterdata/store/table_source.h"

namespace masterdata {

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

// One of the game's own tables at once, such as the texts of MessageLocal; none when its file is missing.
template <class Row>
std::optional<TableOf<Row>> LoadFile(const FolderSource& folder) {
  const auto bytes = folder.Read(ResourceName<Row>());
  if (!bytes) return std::nullopt;
  return TableOf<Row>(ReadLocal<Row>(*bytes), &Row::id);
}

}  // namespace masterdata
