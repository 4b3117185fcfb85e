#include "framework/records/signing.h"

#include <fmt/format.h>
#include <strings.h>

#include <algorithm>
#include <cstring>

#include "framework/records/json_writer.h"
#include "framework/records/value_text.h"
#include "framework/text/sha256.h"

namespace framework {
namespace {

// Compares names without regard to case. If they differ only in case, lower case comes first.
bool ComesFirst(const Shape::Member* a, const Shape::Member* b) {
  const int order = strcasecmp(a->name, b->name);
  return order != 0 ? order < 0 : std::strcmp(a->name, b->name) > 0;
}

void Append(std::string& text, const Shape& shape, const void* value);

void AppendRecord(std::string& text, const Shape& shape, const void* record) {
  std::vector<const Shape::Member*> members;
  for (const Shape::Member& member : shape.members) {
    const bool isAbsent =
        member.shape->kind == Shape::Kind::Optional && member.shape->count(member.get(record)) == 0;
    if (!isAbsent) members.push_back(&member);
  }
  std::sort(members.begin(), members.end(), ComesFirst);
  for (const Shape::Member* member : members) {
    if (member != members.front()) text += '&';
    text += member->name;
    text += '=';
    Append(text, *member->shape, member->get(record));
  }
}

void AppendElements(std::string& text, const Shape& shape, const void* value) {
  const bool isMap = shape.kind == Shape::Kind::Map;
  for (std::size_t i = 0, n = shape.count(value); i < n; ++i) {
    if (i > 0) text += isMap ? '&' : ',';
    if (isMap) text += shape.keyAt(value, i) + '=';
    Append(text, *shape.element, shape.at(value, i));
  }
}

void Append(std::string& text, const Shape& shape, const void* value) {
  switch (shape.kind) {
    case Shape::Kind::Bool:
      text += *static_cast<const bool*>(value) ? "true" : "false";
      break;
    case Shape::Kind::Integer:
      text += fmt::format("{}", shape.getInteger(value));
      break;
    case Shape::Kind::Enum: {
      const Wide number = shape.getInteger(value);
      const char* name = EnumName(shape, number);
      text += name != nullptr ? name : fmt::format("{}", number);
      break;
    }
    case Shape::Kind::Float:
      text += NumberText(*static_cast<const float*>(value), 7);
      break;
    case Shape::Kind::Double:
      text += NumberText(JsonWriterEx::AdjustPrecision(*static_cast<const double*>(value)), 15);
      break;
    case Shape::Kind::Text:
      text += *static_cast<const std::string*>(value);
      break;
    case Shape::Kind::Time:
      text += TimeText(*static_cast<const std::chrono::sys_seconds*>(value));
      break;
    case Shape::Kind::Record:
      AppendRecord(text, shape, value);
      break;
    case Shape::Kind::Optional:
    case Shape::Kind::List:
    case Shape::Kind::Map:
      if (shape.isBytes) {
        const auto& bytes = *static_cast<const std::vector<std::uint8_t>*>(value);
        text += Sha256({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
      } else {
        AppendElements(text, shape, value);
      }
      break;
  }
}

}  // namespace

std::string StringToSign(const Shape& shape, const void* value) {
  std::string text;
  Append(text, shape, value);
  return text;
}

std::string StringToSign(const std::vector<std::pair<std::string, std::string>>& form) {
  std::string text;
  for (const auto& [name, bytes] : form) text += (text.empty() ? "" : "&") + name + "=" + Sha256(bytes);
  return text;
}

}  // namespace framework
