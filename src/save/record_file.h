#pragma once

#include <algorithm>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/files/files.h"
#include "framework/records/json.h"

namespace save {

// Writes a record to a separate file: a line of JSON, followed by the bytes that belong to the record.
template <class Record>
bool WriteRecord(const std::filesystem::path& file, const Record& record, std::string_view bytes) {
  return engine::WriteFile(file, framework::Json<Record>::Serialize(record) + "\n" + std::string(bytes));
}
// Returns nothing if there is no such file. An unreadable file is set aside.
template <class Record>
std::optional<std::pair<Record, std::string>> ReadRecord(const std::filesystem::path& file) {
  const auto bytes = engine::ReadFile(file);
  if (!bytes) return std::nullopt;
  const std::size_t end = std::min(bytes->find('\n'), bytes->size());
  try {
    if (auto record = framework::Json<Record>::Deserialize(std::string_view(*bytes).substr(0, end)))
      return std::pair(std::move(*record), bytes->substr(std::min(end + 1, bytes->size())));
  } catch (const framework::JsonError&) {
  }
  engine::SetAside(file);
  return std::nullopt;
}

}  // namespace save
