/*
 * Supplies the records that the tests of JSON and signing share. Each type is described to
 * Boost.Describe, which lets the code under test walk its members by name. The expected texts in
 * those tests repeat the defaults, names and order given here, so a change to a member has to be
 * made there, too.
 */
#pragma once

#include "framework/records/make_shape.h"

// Example records with members of different types.
namespace samples {

enum class Pace { Stop, Walk };
BOOST_DESCRIBE_ENUM(Pace, Stop, Walk)

enum class Shown : std::uint8_t { None = 0, Map = 1, Names = 2, Notes = 4 };
// The values are single bits and can be combined: 5 is Map and Notes.
BOOST_DESCRIBE_ENUM(Shown, None, Map, Names, Notes)

struct Inner {
  // True by default, so that a part created from an empty object differs from one filled with
  // zeros.
  bool z = true;
};
BOOST_DESCRIBE_STRUCT(Inner, (), (z))

struct Base {
  std::int32_t b = 2;
};
BOOST_DESCRIBE_STRUCT(Base, (), (b))

struct Sample : Base {
  std::optional<std::string> n;
  std::optional<std::string> a = "x";
  Inner inner;
  std::vector<int> list = {1, 2};
};
BOOST_DESCRIBE_STRUCT(Sample, (Base), (n, a, inner, list))

struct Nothing {};
BOOST_DESCRIBE_STRUCT(Nothing, (), ())

template <class T>
struct Reply : Base {
  std::optional<T> data;
  // A class template has to be described from within, as the macro for structs needs a finished
  // type.
  BOOST_DESCRIBE_CLASS(Reply, (Base), (data), (), ())
};

struct Tree {
  // A vector may hold the type that is still being defined, which a plain member couldn't.
  std::vector<Tree> children;
};
BOOST_DESCRIBE_STRUCT(Tree, (), (children))

struct Everything {
  std::int64_t count = 0;
  double latitude = 0;
  float radius = 0;
  Pace pace = Pace::Stop;
  std::optional<Pace> next;
  std::string name = "unnamed";
  std::vector<std::uint8_t> data;
  std::chrono::sys_seconds time;
  std::vector<std::optional<std::int8_t>> levels;
  framework::OrderedDictionary<std::string, std::string> results;
  std::optional<Inner> inner;
};
BOOST_DESCRIBE_STRUCT(Everything, (),
                      (count, latitude, radius, pace, next, name, data, time, levels, results, inner))

}  // namespace samples
