#include "framework/text/placeholders.h"

#include <fmt/format.h>

namespace framework {

std::string ReplaceAll(std::string text, std::string_view part, std::string_view by) {
  for (std::size_t at = 0; (at = text.find(part, at)) != text.npos; at += by.size()) {
    text.replace(at, part.size(), by);
  }
  return text;
}

std::string FillValue(std::string text, int index, std::string_view value) {
  return ReplaceAll(std::move(text), fmt::format("[VALUE:{}]", index), value);
}

}  // namespace framework
