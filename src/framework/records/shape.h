#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <chrono>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "framework/records/ordered_dictionary.h"

namespace framework {

using Wide = __int128;  // holds every integer

// What a record or one of its members looks like at run time, made by the compiler from its description.
// Whatever treats all records alike (JSON, signed text) walks along it, so none of that is a template.
//
// A record is a plain struct, described once:
//   struct Visit : Base { std::vector<std::string> blockIds; std::optional<UseRangePaintType> useWowType; };
//   BOOST_DESCRIBE_STRUCT(Visit, (Base), (blockIds, useWowType))
// or, when it is a template, within itself: BOOST_DESCRIBE_CLASS(Reply, (Base), (data), (), ())
// Its members are numbers, bool, std::string, described enums, std::chrono::sys_seconds, records, and any of
// these in std::optional, std::vector or OrderedDictionary<std::string, …>. std::vector<std::uint8_t> holds
// opaque bytes.
struct Shape {
  enum class Kind : std::uint8_t {
    Bool,
    Integer,
    Enum,
    Float,
    Double,
    Text,
    Time,
    Record,
    Optional,
    List,
    Map
  };

  struct Member {
    const char* name;
    const Shape* shape;
    const void* (*get)(const void* record);
  };
  struct Enumerator {
    const char* name;
    std::int64_t value;
  };

  Kind kind;

  // Integer, Enum. Set answers false for a number that doesn't fit.
  Wide (*getInteger)(const void* value) = nullptr;
  bool (*setInteger)(void* value, Wide number) = nullptr;
  std::span<const Enumerator> enumerators = {};

  std::span<const Member> members = {};  // Record: its own, then those of its bases

  // Optional (of at most one element), List, Map.
  const Shape* element = nullptr;
  bool isBytes = false;
  std::size_t (*count)(const void* value) = nullptr;
  const void* (*at)(const void* value, std::size_t index) = nullptr;
  const std::string& (*keyAt)(const void* value, std::size_t index) = nullptr;  // Map
  // Answers the new element. Only a Map looks at the key.
  void* (*add)(void* value, const std::string& key) = nullptr;
  void (*clear)(void* value) = nullptr;
};

// Made once, in the source file beside the record: see framework/records/make_shape.h.
template <class T>
const Shape& ShapeOf();

}  // namespace framework
