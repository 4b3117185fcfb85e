#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "engine/services/preferences.h"

namespace engine {

// Stores secrets by key. Changes are saved immediately, and secrets never appear in a log.
class ProtectedStore {
 public:
  virtual ~ProtectedStore() = default;
  virtual bool Has(std::string_view key) const = 0;
  virtual std::string Get(std::string_view key) const = 0;  // empty if the store has no such key
  virtual bool Set(std::string_view key, std::string secret) = 0;
  virtual bool Delete(std::string_view key) = 0;
};

// Keeps secrets in a file that only its user can read, in a separate folder that only its user can enter.
class FileProtectedStore final : public ProtectedStore {
 public:
  explicit FileProtectedStore(const std::filesystem::path& folder);
  bool Has(std::string_view key) const override { return secrets_.Has(key); }
  std::string Get(std::string_view key) const override { return secrets_.Get<std::string>(key); }
  bool Set(std::string_view key, std::string secret) override;
  bool Delete(std::string_view key) override;

 private:
  FilePreferences secrets_;
};

}  // namespace engine
