#pragma once

#include <array>
#include <boost/describe/bases.hpp>
#include <boost/describe/enumerators.hpp>
#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>
#include <boost/pfr/tuple_size.hpp>
#include <type_traits>

#include "framework/records/shape.h"

// Creates the shapes of records, which is slow to compile. Include this header in the source file beside a
// record, and instantiate ShapeOf there for each record that is read or written as a whole:
//   template const Shape& ShapeOf<Visit>();
// A record that only one source file uses needs no such line.
namespace framework {

namespace detail {
template <class T>
struct Describe;
}
template <class T>
inline constexpr Shape kShape = detail::Describe<T>::Make();

namespace detail {

using boost::describe::mod_public;

// The public members of a record, its own first, then those of its bases.
template <class T, class Bases = boost::describe::describe_bases<T, mod_public>>
struct AllMembers;
template <class T, template <class...> class List, class... Bases>
struct AllMembers<T, List<Bases...>> {
  using type = boost::mp11::mp_append<boost::describe::describe_members<T, mod_public>,
                                      typename AllMembers<typename Bases::type>::type...>;
};

template <class T>
inline constexpr auto kMembers = [] {
  using Descriptions = typename AllMembers<T>::type;
  std::array<Shape::Member, boost::mp11::mp_size<Descriptions>::value> members{};
  std::size_t i = 0;
  boost::mp11::mp_for_each<Descriptions>([&]<class D>(D) {
    using Type = std::remove_cvref_t<decltype(std::declval<T&>().*D::pointer)>;
    members[i++] = {D::name, &kShape<Type>, [](const void* record) -> const void* {
                      return &(static_cast<const T*>(record)->*D::pointer);
                    }};
  });
  return members;
}();

// Whether a record describes all of its members: otherwise, the forgotten one would be empty wherever it
// arrives.
template <class T>
constexpr bool DescribesAll() {
  if constexpr (!boost::mp11::mp_empty<boost::describe::describe_bases<T, mod_public>>::value) {
    return true;
  } else if constexpr (requires { T::kUnstored; }) {
    return boost::pfr::tuple_size_v<T> == kMembers<T>.size() + T::kUnstored;
  } else {
    return boost::pfr::tuple_size_v<T> == kMembers<T>.size();
  }
}

template <class T>
inline constexpr auto kEnumerators = [] {
  using Descriptions = boost::describe::describe_enumerators<T>;
  std::array<Shape::Enumerator, boost::mp11::mp_size<Descriptions>::value> enumerators{};
  std::size_t i = 0;
  boost::mp11::mp_for_each<Descriptions>(
      [&](auto d) { enumerators[i++] = {d.name, static_cast<std::int64_t>(d.value)}; });
  return enumerators;
}();

template <class T>
constexpr Shape IntegerShape(Shape::Kind kind) {
  Shape shape{kind};
  shape.getInteger = [](const void* value) { return static_cast<Wide>(*static_cast<const T*>(value)); };
  shape.setInteger = [](void* value, Wide number) {
    T& integer = *static_cast<T*>(value) = static_cast<T>(number);
    return static_cast<Wide>(integer) == number;
  };
  return shape;
}

template <class Whole, Shape::Kind kind, class Element>
constexpr Shape ContainerShape() {
  constexpr bool isOptional = kind == Shape::Kind::Optional, isMap = kind == Shape::Kind::Map;
  Shape shape{kind};
  shape.element = &kShape<Element>;
  shape.isBytes = std::is_same_v<Whole, std::vector<std::uint8_t>>;
  shape.count = [](const void* value) -> std::size_t {
    const Whole& whole = *static_cast<const Whole*>(value);
    if constexpr (isOptional)
      return whole.has_value();
    else
      return whole.size();
  };
  shape.at = [](const void* value, [[maybe_unused]] std::size_t index) -> const void* {
    const Whole& whole = *static_cast<const Whole*>(value);
    if constexpr (isOptional)
      return &*whole;
    else if constexpr (isMap)
      return &whole.PairAt(index).second;
    else
      return &whole[index];
  };
  if constexpr (isMap) {
    shape.keyAt = [](const void* value, std::size_t index) -> const std::string& {
      return static_cast<const Whole*>(value)->PairAt(index).first;
    };
  }
  shape.add = [](void* value, [[maybe_unused]] const std::string& key) -> void* {
    Whole& whole = *static_cast<Whole*>(value);
    if constexpr (isOptional)
      return &whole.emplace();
    else if constexpr (isMap)
      return &whole[key];
    else
      return &whole.emplace_back();
  };
  shape.clear = [](void* value) { *static_cast<Whole*>(value) = Whole(); };
  return shape;
}

template <class T>
struct Describe<std::optional<T>> {
  static constexpr auto Make = ContainerShape<std::optional<T>, Shape::Kind::Optional, T>;
};
template <class T>
struct Describe<std::vector<T>> {
  static constexpr auto Make = ContainerShape<std::vector<T>, Shape::Kind::List, T>;
};
template <class T>
struct Describe<OrderedDictionary<std::string, T>> {
  static constexpr auto Make = ContainerShape<OrderedDictionary<std::string, T>, Shape::Kind::Map, T>;
};

template <class T>
struct Describe {
  static constexpr Shape Make() {
    using Kind = Shape::Kind;
    if constexpr (std::is_same_v<T, bool>) {
      return {Kind::Bool};
    } else if constexpr (std::is_integral_v<T>) {
      return IntegerShape<T>(Kind::Integer);
    } else if constexpr (std::is_enum_v<T>) {
      static_assert(boost::describe::has_describe_enumerators<T>::value, "needs BOOST_DESCRIBE_ENUM");
      Shape shape = IntegerShape<T>(Kind::Enum);
      shape.enumerators = kEnumerators<T>;
      return shape;
    } else if constexpr (std::is_same_v<T, float>) {
      return {Kind::Float};
    } else if constexpr (std::is_same_v<T, double>) {
      return {Kind::Double};
    } else if constexpr (std::is_same_v<T, std::string>) {
      return {Kind::Text};
    } else if constexpr (std::is_same_v<T, std::chrono::sys_seconds>) {
      return {Kind::Time};
    } else {
      static_assert(boost::describe::has_describe_members<T>::value, "needs BOOST_DESCRIBE_STRUCT");
      static_assert(DescribesAll<T>(), "BOOST_DESCRIBE_STRUCT lacks a member");
      Shape shape{Kind::Record};
      shape.members = kMembers<T>;
      return shape;
    }
  }
};

}  // namespace detail

template <class T>
const Shape& ShapeOf() {
  return kShape<T>;
}

}  // namespace framework
