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

using Wide = __int128;  // holds every signed and unsigned 64-bit integer

// Describes a record or one of its members at run time. The compiler creates it from the record's
// description. Code that treats all records alike (JSON, signed text) uses shapes, so it needn't be a
// template.
//
// A record is a plain struct, described once:
//   struct Visit : Base { std::vector<std::string> blockIds; std::optional<UseRangePaintType> useWowType; };
//   BOOST_DESCRIBE_STRUCT(Visit, (Base), (blockIds, useWowType))
// or, when it is a template, within itself: BOOST_DESCRIBE_CLASS(Reply, (Base), (data), (), ())
// Its members are numbers, bool, std::string, described enums, std::chrono::sys_seconds, records, and any of
// these in std::optional, std::vector or OrderedDictionary<std::string, …>. std::vector<std::uint8_t> holds
// opaque bytes. A description that lacks a member doesn't compile, so that no member is lost on its way. If
// some are meant to stay in memory, the record's `kUnstored` is their number. In a record with a base, the
// compiler can't count them.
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

  // For Integer and Enum. setInteger returns false for a number that doesn't fit.
  Wide (*getInteger)(const void* value) = nullptr;
  bool (*setInteger)(void* value, Wide number) = nullptr;
  std::span<const Enumerator> enumerators = {};

  std::span<const Member> members = {};  // members of a Record: its own, then those of its bases

  // For Optional (with at most one element), List and Map.
  const Shape* element = nullptr;
  bool isBytes = false;
  std::size_t (*count)(const void* value) = nullptr;
  const void* (*at)(const void* value, std::size_t index) = nullptr;
  const std::string& (*keyAt)(const void* value, std::size_t index) = nullptr;  // Map only
  // Adds an element and returns it. Only a Map uses the key.
  void* (*add)(void* value, const std::string& key) = nullptr;
  void (*clear)(void* value) = nullptr;
};

// Returns the shape of T. Instantiated in the source file beside the record: see
// framework/records/make_shape.h.
template <class T>
const Shape& ShapeOf();

}  // namespace framework
