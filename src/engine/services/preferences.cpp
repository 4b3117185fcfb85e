#include "engine/services/preferences.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/files/files.h"
#include "engine/files/full_folders.h"

namespace engine {

FilePreferences::FilePreferences(std::filesystem::path path) : path_(std::move(path)) {
  std::error_code error;
  if (!std::filesystem::exists(path_, error) && !error) return;
  try {
    const auto bytes = ReadFile(path_);
    if (!bytes) throw std::runtime_error("no access");
    const auto json = nlohmann::json::parse(*bytes);
    for (const auto& [key, value] : json.get_ref<const nlohmann::json::object_t&>()) {
      if (value.is_number_integer()) Set(key, value.get<std::int32_t>());
      if (value.is_number_float()) Set(key, value.get<float>());
      if (value.is_string()) Set(key, value.get<std::string>());
    }
  } catch (const std::exception&) {
    mayWrite_ = SetAside(path_);
  }
}

bool FilePreferences::Flush() {
  nlohmann::json json = nlohmann::json::object();
  for (const auto& [key, value] : values_) {
    std::visit([&json, &key = key](const auto& v) { json[key] = v; }, value);
  }
  const std::string text = json.dump(1, ' ', false, nlohmann::json::error_handler_t::replace) + "\n";
  if (mayWrite_ && WriteFile(path_, text)) return true;
  FullFolders::Report(path_.parent_path());
  return false;
}

}  // namespace engine
