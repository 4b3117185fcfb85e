/*
 * Writes JSON into a record through its Shape while the parser reports one token after another.
 * Each value first asks for its place: a key has set it, a list adds an element for it, and at the
 * start it is the record itself. Objects and lists are stacked while they are open, so every start
 * needs its matching end. A place without a shape swallows its value and everything nested in it.
 * Values that don't fit end the parse with an exception.
 */
#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

#include "engine/dates/read_time.h"
#include "framework/records/json.h"
#include "framework/records/value_text.h"

namespace framework {
namespace {

// Fills the record while the text is parsed, without building a tree of the JSON first.
class Reader : public nlohmann::json_sax<nlohmann::json> {
 public:
  Reader(const Shape& shape, void* value) : next_{&shape, value} {}

  bool null() override {
    // Uses Next and not NextValue, so that an optional isn't given an element just to be cleared.
    // In a list, a null still adds its element, so [1, null, 3] asks for three.
    const Place place = Next();
    // Nothing is open only when the null is the whole text.
    isNull_ = open_.empty();
    if (place.shape != nullptr && place.shape->kind == Shape::Kind::Optional) place.shape->clear(place.value);
    return true;
  }
  bool isNull() const { return isNull_; }  // whether the whole text is a JSON null

  bool boolean(bool value) override {
    const Place place = NextValue();
    if (place.shape == nullptr) return true;
    if (place.shape->kind != Shape::Kind::Bool) Refuse("a truth value");
    *static_cast<bool*>(place.value) = value;
    return true;
  }

  bool number_integer(number_integer_t value) override { return Integer(NextValue(), value); }
  bool number_unsigned(number_unsigned_t value) override { return Integer(NextValue(), value); }

  bool number_float(number_float_t value, const string_t&) override {
    const Place place = NextValue();
    if (place.shape == nullptr) return true;
    switch (place.shape->kind) {
      case Shape::Kind::Integer:
      case Shape::Kind::Enum:
        // Must come before the cast, since casting a floating-point number that the integer type
        // can't hold is undefined.
        if (std::abs(value) > 0x1p64) Refuse("a number out of range");
        // Numbers with a fraction or an exponent arrive here even for integer members: 1e3 is
        // stored as 1000, and 2.5 as 2, since halves go to the even neighbour in the default
        // rounding mode.
        return Integer(place, static_cast<Wide>(std::nearbyint(value)));
      case Shape::Kind::Float:
        if (std::abs(value) > std::numeric_limits<float>::max()) Refuse("a number out of range");
        *static_cast<float*>(place.value) = static_cast<float>(value);
        return true;
      case Shape::Kind::Double:
        *static_cast<double*>(place.value) = value;
        return true;
      default:
        Refuse("a number");
    }
  }

  bool string(string_t& value) override {
    const Place place = NextValue();
    if (place.shape == nullptr) return true;
    switch (place.shape->kind) {
      case Shape::Kind::Text:
        *static_cast<std::string*>(place.value) = std::move(value);
        return true;
      case Shape::Kind::Enum:
        for (const Shape::Enumerator& enumerator : place.shape->enumerators) {
          if (value == enumerator.name) return Integer(place, enumerator.value);
        }
        // Refuse never returns, so the case doesn't run on into the next one.
        Refuse("an unknown name");
      case Shape::Kind::Integer:
        return IntegerText(place, value);
      case Shape::Kind::Time:
        if (const auto time = engine::ReadTime(value)) {
          *static_cast<std::chrono::sys_seconds*>(place.value) =
              std::chrono::floor<std::chrono::seconds>(*time);
          return true;
        }
        Refuse("a text that is no time");
      default:
        Refuse("a text");
    }
  }

  bool binary(binary_t&) override { return false; }  // JSON text has no binary values

  bool start_object(std::size_t) override {
    // Pushed even if the object is dropped, because its end pops an entry in any case.
    const Place place = Open();
    if (place.shape == nullptr || place.shape->kind == Shape::Kind::Record) return true;
    if (place.shape->kind != Shape::Kind::Map) Refuse("an object");
    place.shape->clear(place.value);
    return true;
  }
  bool start_array(std::size_t) override {
    const Place place = Open();
    if (place.shape == nullptr) return true;
    if (place.shape->kind != Shape::Kind::List) Refuse("a list");
    // The new list replaces what was there, be it a default or the value of an earlier duplicate
    // key.
    place.shape->clear(place.value);
    return true;
  }
  bool end_object() override { return Close(); }
  bool end_array() override { return Close(); }

  bool key(string_t& name) override {
    // Reset first, so that the value of an unknown key is dropped and doesn't overwrite the
    // previous member.
    next_ = {};
    const Place& record = open_.back();
    if (record.shape == nullptr) return true;
    if (record.shape->kind == Shape::Kind::Map) {
      next_ = Add(record, name);
      return true;
    }
    for (const Shape::Member& member : record.shape->members) {
      if (name != member.name) continue;
      // The getter yields a const pointer, but the caller passed in the record as writable.
      next_ = {member.shape, const_cast<void*>(member.get(record.value))};
      member_ = member.name;
      break;
    }
    return true;
  }

  // Reports only where the error is, because the contents of a reply don't belong in a log.
  bool parse_error(std::size_t position, const std::string&, const nlohmann::detail::exception&) override {
    throw JsonError(fmt::format("no JSON from byte {} on", position));
  }

 private:
  // The part of the record that a value is written to. Without a shape, the value is dropped.
  struct Place {
    const Shape* shape = nullptr;
    void* value = nullptr;
  };

  Place Next() {
    // List elements have no key to prepare their place, so each value has to add its own. In a
    // dropped list, next_ is still empty from the unknown key.
    const bool isElement =
        !open_.empty() && open_.back().shape != nullptr && open_.back().shape->kind == Shape::Kind::List;
    return isElement ? Add(open_.back(), "") : next_;
  }

  // Returns the place for the next value, which isn't null: an optional member gets an element for it.
  Place NextValue() {
    // Optionals may be nested; each layer gets its element until a shape that holds a real value
    // is reached.
    Place place = Next();
    while (place.shape != nullptr && place.shape->kind == Shape::Kind::Optional) place = Add(place, "");
    return place;
  }

  Place Add(const Place& place, const std::string& key) {
    return {place.shape->element, place.shape->add(place.value, key)};
  }

  Place Open() { return open_.emplace_back(NextValue()); }
  bool Close() {
    open_.pop_back();
    return true;
  }

  bool Integer(const Place& place, Wide number) {
    if (place.shape == nullptr) return true;
    switch (place.shape->kind) {
      case Shape::Kind::Integer:
      case Shape::Kind::Enum:
        // Whether the number fits is decided by the shape, which knows the member's actual type.
        if (!place.shape->setInteger(place.value, number)) Refuse("a number out of range");
        return true;
      case Shape::Kind::Float:
        *static_cast<float*>(place.value) = static_cast<float>(number);
        return true;
      case Shape::Kind::Double:
        *static_cast<double*>(place.value) = static_cast<double>(number);
        return true;
      default:
        Refuse("a number");
    }
  }

  // Reads an integer that was sent as text, because a double can't hold it exactly.
  bool IntegerText(const Place& place, const std::string& text) {
    const auto reads = [&](auto& number) {
      const char* end = text.data() + text.size();
      // The whole text must be the number: "12a", " 5" and the empty text are refused.
      const auto [rest, error] = std::from_chars(text.data(), end, number);
      return rest == end && error == std::errc();
    };
    std::int64_t number;
    // Signed comes first, for negative numbers. 18446744073709551615 overflows it and is then read
    // as unsigned.
    if (reads(number)) return Integer(place, number);
    std::uint64_t large;
    if (reads(large)) return Integer(place, large);
    Refuse("a text");
  }

  [[noreturn]] void Refuse(const char* what) const {
    throw JsonError(fmt::format("the JSON has {} where {} belongs", what, member_));
  }

  // The pointers stay usable although a list may move its elements as it grows, because it gets
  // its next element only after the previous one is closed.
  std::vector<Place> open_;  // the objects and lists around the next value
  Place next_;
  const char* member_ = "the record";  // name of the last member begun, for errors
  bool isNull_ = false;
};

}  // namespace

// If this throws, the value may already hold the members read before the error.
bool ReadJson(const Shape& shape, void* value, std::string_view text) {
  Reader reader(shape, value);
  // The result can be ignored: the handlers either return true or throw, except the one for binary
  // values, which text never reaches.
  nlohmann::json::sax_parse(text.begin(), text.end(), &reader);
  return !reader.isNull();
}

}  // namespace framework
