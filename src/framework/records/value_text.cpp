#include "framework/records/value_text.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

namespace framework {

std::string NumberText(double number, int digits) { return fmt::format("{:.{}G}", number, digits); }

const char* EnumName(const Shape& shape, Wide number) {
  for (const Shape::Enumerator& enumerator : shape.enumerators) {
    if (enumerator.value == number) return enumerator.name;
  }
  return nullptr;
}

std::string TimeText(std::chrono::sys_seconds time) {
  return fmt::format("{:%Y-%m-%dT%H:%M:%SZ}", fmt::gmtime(time.time_since_epoch().count()));
}

}  // namespace framework
