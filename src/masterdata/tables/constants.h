#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <string_view>

namespace masterdata {

// A constant of the table `Common`, and its default value.
struct Constant {
  std::string_view name;
  std::int32_t value;
};
inline constexpr Constant kConstants[] = {
    {"CIRCLE_EXPANSION_RANGE_RATE", 3},
    {"FINISH_COURSE_CIRCLE_RANGE_UP_COEFFICIENT", 1},
    {"WOW_RANGE_RATE", 5},
    {"WOW_RECOVER_TIME", 43200},
    {"QMP_RECOVER_INTERVAL", 60},
    {"QMP_RECOVER_AMOUNT", 10},
    {"APPEAL_SELECT_MAX", 5},
    {"NEXT_HARVEST_TIME", 10800},
    {"VISIT_EXPIRE_TIME", 86400},
    {"FASTEST_RUN", 8},
    {"ITEM_BOX_LIMIT", 300},
    {"ZENDESK_NEWS_CATEGORY_ID_1", 0},
    {"ZENDESK_NEWS_CATEGORY_ID_2", 0},
};

// Selects a constant by its name. An unknown name does not compile.
struct ConstantName {
  consteval ConstantName(const char* name)
      : constant(*std::ranges::find(kConstants, std::string_view(name), &Constant::name)) {}
  Constant constant;
};

}  // namespace masterdata
