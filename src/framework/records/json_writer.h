#pragma once

#include <string>
#include <string_view>

#include "framework/records/shape.h"

namespace framework {

// Appends the JSON of values to a text.
class JsonWriterEx {
 public:
  explicit JsonWriterEx(std::string& text) : text_(text) {}
  void Write(const Shape& shape, const void* value);

  // Rounds to 15 significant digits, at most 15 of them decimals, so that a double has the same digits
  // wherever it is sent.
  static double AdjustPrecision(double input);

 private:
  void WriteText(std::string_view text);
  void WriteElements(const Shape& shape, const void* value);
  void WriteMembers(const Shape& shape, const void* record);
  void Open(char bracket);
  void Close(char bracket);

  std::string& text_;
  int depth_ = 0;
  std::u32string characters_;
};

}  // namespace framework
