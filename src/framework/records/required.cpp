#include "framework/records/required.h"

#include <fmt/format.h>

#include <filesystem>

namespace framework {

AbsentPart::AbsentPart(const std::source_location& place)
    : std::runtime_error(fmt::format("a part that the reply lacks was used at {}:{}",
                                     std::filesystem::path(place.file_name()).filename().string(),
                                     place.line())) {}

}  // namespace framework
