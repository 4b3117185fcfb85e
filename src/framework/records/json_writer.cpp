#include "framework/records/json_writer.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <bit>
#include <charconv>
#include <cmath>

#include "engine/unicode/utf8.h"
#include "framework/records/json.h"
#include "framework/records/value_text.h"

namespace framework {
namespace {

constexpr int kMaxObjectDepth = 25;

// Returns the number with `digits` digits if that text reads back as the same number, otherwise with
// `allDigits`.
template <class Number>
std::string Shortest(Number number, int digits, int allDigits) {
  if (!std::isfinite(number)) return "null";
  const std::string text = NumberText(number, digits);
  Number back = 0;
  std::from_chars(text.data(), text.data() + text.size(), back);
  return back == number ? text : NumberText(number, allDigits);
}

// Whether a double can hold the number exactly. Readers that keep all numbers as doubles would change any
// other.
bool FitsDouble(Wide number) {
  const auto magnitude = static_cast<std::uint64_t>(number < 0 ? -number : number);
  return magnitude == 0 || std::bit_width(magnitude >> std::countr_zero(magnitude)) <= 53;
}

// Returns the names of combined flags, or the number if a flag has no name.
std::string FlagNames(const Shape& shape, Wide number) {
  std::string names;
  Wide rest = number;
  for (const Shape::Enumerator& flag : shape.enumerators) {
    if (flag.value == 0 || (rest & flag.value) != flag.value) continue;
    names += (names.empty() ? "" : ", ") + std::string(flag.name);
    rest &= ~Wide{flag.value};
  }
  return rest == 0 && !names.empty() ? names : fmt::format("{}", number);
}

}  // namespace

double JsonWriterEx::AdjustPrecision(double input) {
  if (!std::isfinite(input)) return input;
  const std::string text =
      std::abs(input) < 1 ? fmt::format("{:.15f}", input) : fmt::format("{:.14e}", input);
  double rounded = 0;
  if (std::from_chars(text.data(), text.data() + text.size(), rounded).ec != std::errc()) {
    spdlog::warn("fail to adjust precision of input:{}", input);
    return input;
  }
  return rounded + 0.0;  // turns -0 into 0
}

void JsonWriterEx::Write(const Shape& shape, const void* value) {
  switch (shape.kind) {
    case Shape::Kind::Bool:
      text_ += *static_cast<const bool*>(value) ? "true" : "false";
      break;
    case Shape::Kind::Integer: {
      const Wide number = shape.getInteger(value);
      text_ += FitsDouble(number) ? fmt::format("{}", number) : fmt::format("\"{}\"", number);
      break;
    }
    case Shape::Kind::Enum: {
      const Wide number = shape.getInteger(value);
      const char* name = EnumName(shape, number);
      WriteText(name != nullptr ? name : FlagNames(shape, number));
      break;
    }
    case Shape::Kind::Float:
      text_ += Shortest(*static_cast<const float*>(value), 7, 9);
      break;
    case Shape::Kind::Double:
      text_ += Shortest(AdjustPrecision(*static_cast<const double*>(value)), 15, 17);
      break;
    case Shape::Kind::Text:
      WriteText(*static_cast<const std::string*>(value));
      break;
    case Shape::Kind::Time:
      WriteText(TimeText(*static_cast<const std::chrono::sys_seconds*>(value)));
      break;
    case Shape::Kind::Optional:
      if (shape.count(value) == 0) {
        text_ += "null";
      } else {
        Write(*shape.element, shape.at(value, 0));
      }
      break;
    case Shape::Kind::Record:
      WriteMembers(shape, value);
      break;
    case Shape::Kind::List:
    case Shape::Kind::Map:
      WriteElements(shape, value);
      break;
  }
}

void JsonWriterEx::WriteMembers(const Shape& shape, const void* record) {
  Open('{');
  for (const Shape::Member& member : shape.members) {
    if (&member != shape.members.data()) text_ += ',';
    text_ += '"';
    text_ += member.name;
    text_ += "\":";
    Write(*member.shape, member.get(record));
  }
  Close('}');
}

void JsonWriterEx::WriteElements(const Shape& shape, const void* value) {
  const bool isMap = shape.kind == Shape::Kind::Map;
  Open(isMap ? '{' : '[');
  for (std::size_t i = 0, n = shape.count(value); i < n; ++i) {
    if (i > 0) text_ += ',';
    if (isMap) {
      WriteText(shape.keyAt(value, i));
      text_ += ':';
    }
    Write(*shape.element, shape.at(value, i));
  }
  Close(isMap ? '}' : ']');
}

void JsonWriterEx::Open(char bracket) {
  if (++depth_ > kMaxObjectDepth) {
    throw JsonError(fmt::format("The maxiumum depth of {} was exceeded. Check for cycles in object graph.",
                                kMaxObjectDepth));
  }
  text_ += bracket;
}

void JsonWriterEx::Close(char bracket) {
  --depth_;
  text_ += bracket;
}

void JsonWriterEx::WriteText(std::string_view text) {
  engine::DecodeUtf8(text, characters_);
  const auto escape = [&](std::uint32_t unit) {
    fmt::format_to(std::back_inserter(text_), "\\u{:04X}", unit);
  };
  text_ += '"';
  for (const char32_t c : characters_) {
    switch (c) {
      case '"':
        text_ += "\\\"";
        break;
      case '\\':
        text_ += "\\\\";
        break;
      case '\b':
        text_ += "\\b";
        break;
      case '\t':
        text_ += "\\t";
        break;
      case '\n':
        text_ += "\\n";
        break;
      case '\f':
        text_ += "\\f";
        break;
      case '\r':
        text_ += "\\r";
        break;
      default:
        if (c >= 0x10000) {
          escape(0xD800 + ((c - 0x10000) >> 10));
          escape(0xDC00 + (c & 0x3FF));
        } else if (c < 0x20 || c > 0x7E || c == '<') {
          escape(c);
        } else {
          text_ += static_cast<char>(c);
        }
    }
  }
  text_ += '"';
}

std::string WriteJson(const Shape& shape, const void* value) {
  std::string text;
  JsonWriterEx(text).Write(shape, value);
  return text;
}

}  // namespace framework
