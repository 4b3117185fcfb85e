#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "framework/records/shape.h"

namespace framework {

// Thrown when the text isn't JSON or doesn't fit the record, or when the record is nested too deeply.
class JsonError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

std::string WriteJson(const Shape& shape, const void* value);
// Returns false for a JSON null, which leaves the value unchanged.
bool ReadJson(const Shape& shape, void* value, std::string_view text);

// Converts records to JSON and back; the keys are the names of the members. Both functions throw JsonError.
template <class T>
struct Json {
  // Returns compact JSON, always the same text for the same record. Absent members are written as null.
  static std::string Serialize(const T& record) { return WriteJson(ShapeOf<T>(), &record); }

  // Returns nothing for a JSON null. Unknown keys are ignored; members without a key, or with a null that
  // they can't hold, keep their default values.
  static std::optional<T> Deserialize(std::string_view text) {
    std::optional<T> record(std::in_place);
    if (!ReadJson(ShapeOf<T>(), &*record, text)) record.reset();
    return record;
  }
};

}  // namespace framework
