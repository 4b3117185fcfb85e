#pragma once

#include <string>
#include <utility>
#include <vector>

#include "framework/records/shape.h"

namespace framework {

std::string StringToSign(const Shape& shape, const void* value);

// Returns the text that represents a request's body in its signature. The server builds the same text from
// what it receives, so every character counts: members are sorted by name, absent ones left out, lists joined
// by commas, and bytes replaced by their SHA-256.
//   a=x&b=2&inner=z=true&list=1,2
template <class T>
std::string StringToSign(const T& record) {
  return StringToSign(ShapeOf<T>(), &record);
}

// Returns the text to sign for a multipart form, given as names and contents of its parts.
std::string StringToSign(const std::vector<std::pair<std::string, std::string>>& form);

}  // namespace framework
