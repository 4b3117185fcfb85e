#include "framework/records/required.h"

#include <fmt/format.h>

#include <filesystem>

namespace framework {

AbsentPart::AbsentPart(const char* file, int line)
    : std::runtime_error(fmt::format("a part that the reply lacks was used at {}:{}",
                                     std::filesystem::path(file).filename().string(), line)) {}

}  // namespace framework
