#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "framework/records/shape.h"

namespace framework {

// The text is no JSON or doesn't fit the record, or the record is nested too deep.
class JsonError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

std::string WriteJson(const Shape& shape, const void* value);
// False for a null, which leaves the value as it is.
bool ReadJson(const Shape& shape, void* value, std::string_view text);

// Records to JSON and back; the keys are the names of the members. Both throw JsonError.
template <class T>
struct Json {
  // Compact, and always the same text for the same record. What is absent is written as null.
  static std::string Serialize(const T& record) { return WriteJson(ShapeOf<T>(), &record); }

  // Nothing for a null. Unknown keys are dropped; members without a key, or with a null that they can't hold,
  // stay as they were made.
  static std::optional<T> Deserialize(std::string_view text) {
    std::optional<T> record(std::in_place);
    if (!ReadJson(ShapeOf<T>(), &*record, text)) record.reset();
    return record;
  }
};

}  // namespace framework
