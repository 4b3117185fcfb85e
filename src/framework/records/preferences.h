#pragma once

#include <concepts>
#include <cstdint>
#include <string>

namespace Fwk::Core {

// Where the device keeps small settings. Belongs to the platform.
class Preferences {
 public:
  virtual ~Preferences() = default;

  // The fallback for a key that is absent.
  virtual std::int32_t Get(const std::string& key, std::int32_t fallback) const = 0;
  virtual float Get(const std::string& key, float fallback) const = 0;
  virtual std::string Get(const std::string& key, const std::string& fallback) const = 0;
  virtual void Set(const std::string& key, std::int32_t value) = 0;
  virtual void Set(const std::string& key, float value) = 0;
  virtual void Set(const std::string& key, const std::string& value) = 0;

  virtual bool Has(const std::string& key) const = 0;
  virtual void Delete(const std::string& key) = 0;
  virtual void Flush() = 0;  // to disk
};

}  // namespace Fwk::Core

namespace CloudDataStore {

template <class T>
concept Supported = std::same_as<T, std::int32_t> || std::same_as<T, float> || std::same_as<T, std::string>;

// Preferences under a prefix of their own. Holds nothing: make one where it is needed.
class KVS {
 public:
  explicit KVS(Fwk::Core::Preferences& preferences) : preferences_(preferences) {}

  // 0 or the empty text for an absent key.
  template <Supported T>
  T Get(const std::string& key) const {
    return preferences_.Get(kPrefix + key, T());
  }
  template <Supported T>
  void Set(const std::string& key, const T& value) {
    preferences_.Set(kPrefix + key, value);
  }
  void Remove(const std::string& key) { preferences_.Delete(kPrefix + key); }
  void Sync() { preferences_.Flush(); }

 private:
  static inline const std::string kPrefix = "CloudDataStore_";
  Fwk::Core::Preferences& preferences_;
};

}  // namespace CloudDataStore
