#pragma once

#include <string>
#include <utility>
#include <vector>

#include "framework/records/shape.h"

namespace framework {

std::string StringToSign(const Shape& shape, const void* value);

// The text that stands for a request's body in its signature. The server makes the same one from what it
// receives, so every character counts: members by name, absent ones left out, lists joined by commas, bytes
// as their SHA-256.
//   a=x&b=2&inner=z=true&list=1,2
template <class T>
std::string StringToSign(const T& record) {
  return StringToSign(ShapeOf<T>(), &record);
}

// The same for the parts of a multipart form, with the bytes of each.
std::string StringToSign(const std::vector<std::pair<std::string, std::string>>& form);

}  // namespace framework
