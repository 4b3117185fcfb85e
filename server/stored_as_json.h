#pragma once

#include <nlohmann/json.hpp>

// Converts a struct to JSON and back, with the names of its members as keys. A member whose key is missing
// keeps its default value. The list has to contain all members: otherwise, the structured binding doesn't
// compile.
#define STORED_AS_JSON(Struct, ...)                                    \
  NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Struct, __VA_ARGS__) \
  [[maybe_unused]] inline void ListsAllMembers(const Struct& record) { \
    [[maybe_unused]] const auto& [__VA_ARGS__] = record;               \
  }
