#pragma once

#include <fmt/format.h>

#include <boost/core/type_name.hpp>
#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>
#include <string>
#include <type_traits>

namespace App::Data {

// Calls visit(name, value) for every column of a row, in the order of the row's local binary form. Reading,
// writing and printing of all tables rest on this.
template <class Row, class Visit>
void ForEachField(Row& row, Visit&& visit) {
  namespace describe = boost::describe;
  using Members =
      describe::describe_members<std::remove_const_t<Row>, describe::mod_public | describe::mod_inherited>;
  boost::mp11::mp_for_each<Members>([&](auto member) { visit(member.name, row.*member.pointer); });
}

// Calls visit(std::type_identity<Row>()) for every row class of a list.
template <class Rows, class Visit>
void ForEachTable(Visit&& visit) {
  boost::mp11::mp_for_each<boost::mp11::mp_transform<std::type_identity, Rows>>(visit);
}

// The class of a row without its namespace: "ItemData".
template <class Row>
std::string ClassName() {
  const std::string name = boost::core::type_name<Row>();
  return name.substr(name.rfind(':') + 1);
}

// A row for logs: "Common id=1 constantName=WOW_RANGE_RATE parameter=5".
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

}  // namespace App::Data
