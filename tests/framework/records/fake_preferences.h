/*
 * Takes the place of stored settings in tests, which can look into its public members directly.
 * One map holds the values of all types, so a key has one value at a time, and setting it with
 * another type replaces it.
 */
#pragma once

#include <map>
#include <variant>

#include "framework/records/preferences.h"

// Keeps settings in memory.
class FakePreferences : public Fwk::Core::Preferences {
 public:
  std::int32_t Get(const std::string& key, std::int32_t fallback) const override {
    return Find(key, fallback);
  }
  float Get(const std::string& key, float fallback) const override { return Find(key, fallback); }
  std::string Get(const std::string& key, const std::string& fallback) const override {
    return Find(key, fallback);
  }
  void Set(const std::string& key, std::int32_t value) override { values[key] = value; }
  void Set(const std::string& key, float value) override { values[key] = value; }
  void Set(const std::string& key, const std::string& value) override { values[key] = value; }
  bool Has(const std::string& key) const override { return values.contains(key); }
  void Delete(const std::string& key) override { values.erase(key); }
  void Flush() override { ++flushes; }

  std::map<std::string, std::variant<std::int32_t, float, std::string>> values;
  // Flush() has nothing to write and counts its calls here.
  int flushes = 0;

 private:
  // A value of another type counts as missing: after Set("a", 1), a Get("a", 2.f) returns 2,
  // although Has("a") is true.
  template <class T>
  T Find(const std::string& key, const T& fallback) const {
    const auto found = values.find(key);
    const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
    return value != nullptr ? *value : fallback;
  }
};
