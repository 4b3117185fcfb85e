#pragma once

#include <filesystem>
#include <optional>

#include "masterdata/forms/local_binary.h"
#include "masterdata/store/table.h"
#include "masterdata/store/table_source.h"

namespace masterdata {

// Reads tables from a folder. Fetch calls back before it returns.
class FolderSource : public TableSource {
 public:
  explicit FolderSource(std::filesystem::path folder) : folder_(std::move(folder)) {}

  void Fetch(const std::string& file, OnFinish onFinish, OnError onError) override;
  void Forget(const std::string&) override {}

  // Returns nothing if there is no such file.
  std::optional<std::string> Read(const std::string& file) const;

 private:
  std::filesystem::path folder_;
};

// Loads one of the game's own tables without the store, for example the texts of MessageLocal. Returns
// nothing if the table's file is missing.
template <class Row>
std::optional<TableOf<Row>> LoadFile(const FolderSource& folder) {
  const auto bytes = folder.Read(ResourceName<Row>());
  if (!bytes) return std::nullopt;
  return TableOf<Row>(ReadLocal<Row>(*bytes), &Row::id);
}

}  // namespace masterdata
