#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "network/request/shared_records.h"

namespace state {

// What a group of spots has in common for a time: a campaign, its texts and its logo.
struct SpotAttributeWork {
  // What the server leaves out of `attribute` is taken from `known`, an earlier version of the same one.
  explicit SpotAttributeWork(const network::records::SpotAttribute& attribute,
                             const SpotAttributeWork* known = nullptr);

  // Unix milliseconds, both ends inclusive; 0 is now.
  bool IsAvailableAt(std::int64_t unixTimeMillisecond) const;
  bool isAvailable() const { return IsAvailableAt(0); }

  std::int32_t id;
  std::string name, description;
  std::int64_t availablePeriodStartTime, availablePeriodEndTime;  // -1: open
  std::int32_t logoId;                                            // 0 or less: none
  std::string checkinCode;
  std::vector<network::records::SpotCheckinAction> checkinActions;
  std::string spotDescription, spotPictureId;
};

}  // namespace state
