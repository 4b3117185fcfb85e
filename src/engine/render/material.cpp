#include "engine/render/material.h"

#include <algorithm>
#include <deque>
#include <map>

namespace engine {

namespace {

// Names never move once they are there.
std::deque<std::string>& Names() {
  static auto& names = *new std::deque<std::string>;
  return names;
}

}  // namespace

int ValueId(std::string_view name) {
  static auto& ids = *new std::map<std::string, int, std::less<>>;
  if (const auto found = ids.find(name); found != ids.end()) return found->second;
  const int id = static_cast<int>(Names().size());
  Names().emplace_back(name);
  ids.emplace(name, id);
  return id;
}

const std::string& ValueName(int id) { return Names().at(id); }

void Values::Set(int id, Value value) {
  const auto found = std::ranges::find(values_, id, &std::pair<int, Value>::first);
  if (found != values_.end()) {
    found->second = std::move(value);
  } else {
    values_.emplace_back(id, std::move(value));
  }
}

const Values::Value* Values::Find(int id) const {
  for (const auto& [key, value] : values_) {
    if (key == id) return &value;
  }
  return nullptr;
}

}  // namespace engine
