#pragma once

#include <concepts>
#include <cstdint>
#include <string>

namespace CloudDataStore {

template <class T>
concept Supported = std::same_as<T, std::int32_t> || std::same_as<T, float> || std::same_as<T, std::string>;

// Reads and writes the platform's preferences, with a common prefix for all keys. It has no state of its own,
// so create one wherever it is needed:
//   KVS(preferences).Get<std::int32_t>("key")
template <class Preferences>
class KVS {
 public:
  explicit KVS(Preferences& preferences) : preferences_(preferences) {}

  // Returns 0 or the empty text for an absent key.
  template <Supported T>
  T Get(const std::string& key) const {
    return preferences_.template Get<T>(kPrefix + key, T());
  }
  template <Supported T>
  void Set(const std::string& key, const T& value) {
    preferences_.Set(kPrefix + key, value);
  }
  void Remove(const std::string& key) { preferences_.Delete(kPrefix + key); }
  void Sync() { preferences_.Flush(); }

 private:
  static inline const std::string kPrefix = "CloudDataStore_";
  Preferences& preferences_;
};

}  // namespace CloudDataStore
