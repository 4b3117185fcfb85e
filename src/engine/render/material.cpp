#include "engine/render/material.h"

#include <algorithm>
#include <map>

namespace engine {

int ValueId(std::string_view name) {
  static auto& ids = *new std::map<std::string, int, std::less<>>;
  if (const auto found = ids.find(name); found != ids.end()) return found->second;
  return ids.emplace(name, static_cast<int>(ids.size())).first->second;
}

void Values::Set(int id, Value value) {
  const auto found = std::ranges::find(values_, id, &std::pair<int, Value>::first);
  if (found != values_.end()) {
    found->second = std::move(value);
  } else {
    values_.emplace_back(id, std::move(value));
  }
}

void Values::Remove(int id) {
  std::erase_if(values_, [=](const auto& value) { return value.first == id; });
}

const Values::Value* Values::Find(int id) const {
  for (const auto& [key, value] : values_) {
    if (key == id) return &value;
  }
  return nullptr;
}

}  // namespace engine
