#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// Settings by key: whole numbers, fractions and texts. This class holds them in memory only; FilePreferences
// keeps them in a file.
class Preferences {
 public:
  using Value = std::variant<std::int32_t, float, std::string>;

  Preferences() = default;
  virtual ~Preferences() = default;
  Preferences(const Preferences&) = delete;
  Preferences& operator=(const Preferences&) = delete;

  bool Has(std::string_view key) const { return values_.contains(key); }
  // Returns `missing` if there is no such key, or if its value has another type.
  template <class T>
  T Get(std::string_view key, T missing = {}) const {
    const auto found = values_.find(key);
    const T* value = found != values_.end() ? std::get_if<T>(&found->second) : nullptr;
    return value != nullptr ? *value : missing;
  }
  void Set(std::string_view key, Value value) {
    values_.insert_or_assign(std::string(key), std::move(value));
  }
  void Delete(std::string_view key) {
    if (const auto found = values_.find(key); found != values_.end()) values_.erase(found);
  }
  // Saves all values. Returns false if that failed.
  virtual bool Flush() { return true; }

 protected:
  std::map<std::string, Value, std::less<>> values_;
};

// Preferences in a file with one JSON object, which every flush replaces as a whole.
class FilePreferences final : public Preferences {
 public:
  explicit FilePreferences(std::filesystem::path path);
  bool Flush() override;

 private:
  std::filesystem::path path_;
  bool mayWrite_ = true;
};

}  // namespace engine
