#pragma once

#include <fmt/format.h>

#include <boost/core/type_name.hpp>
#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>
#include <string>
#include <type_traits>
#include <vector>

#include "masterdata/tables/unread.h"

namespace masterdata {

template <class Row>
using ColumnsOf =
    boost::describe::describe_members<std::remove_const_t<Row>,
                                      boost::describe::mod_public | boost::describe::mod_inherited>;

template <class Value>
Value& ValueOf(Value& column) {
  return column;
}
template <class Value>
Value& ValueOf(Unread<Value>& column) {
  return column.unread;
}
template <class Value>
const Value& ValueOf(const Unread<Value>& column) {
  return column.unread;
}

// Calls visit(name, value) for every column of a row, in the order of the row's local binary form. All
// functions that read, write or print tables use it.
template <class Row, class Visit>
void ForEachField(Row& row, Visit&& visit) {
  boost::mp11::mp_for_each<ColumnsOf<Row>>(
      [&](auto member) { visit(member.name, ValueOf(row.*member.pointer)); });
}

template <class Value>
constexpr bool IsRead(const Value&) {
  return true;
}
template <class Value>
constexpr bool IsRead(const Unread<Value>&) {
  return false;
}

// Returns the names of the columns that the game or its server reads.
template <class Row>
std::vector<std::string> ReadColumns() {
  std::vector<std::string> names;
  const Row row;
  boost::mp11::mp_for_each<ColumnsOf<Row>>([&](auto member) {
    if (IsRead(row.*member.pointer)) names.push_back(member.name);
  });
  return names;
}

// Calls visit(std::type_identity<Row>()) for every row class of a list.
template <class Rows, class Visit>
void ForEachTable(Visit&& visit) {
  boost::mp11::mp_for_each<boost::mp11::mp_transform<std::type_identity, Rows>>(visit);
}

// Returns the class name of a row without its namespace: "ItemData".
template <class Row>
std::string ClassName() {
  const std::string name = boost::core::type_name<Row>();
  return name.substr(name.rfind(':') + 1);
}

// Returns a row as text for logs: "Common id=1 constantName=WOW_RANGE_RATE parameter=5".
template <class Row>
std::string ToString(const Row& row) {
  std::string text = ClassName<Row>();
  ForEachField(row, [&](const char* name, const auto& value) {
    if constexpr (std::is_same_v<decltype(value), const bool&>) {
      text += fmt::format(" {}={}", name, value ? "True" : "False");
    } else {
      text += fmt::format(" {}={}", name, value);
    }
  });
  return text;
}

}  // namespace masterdata
