#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "network/request/shared_records.h"

namespace state {

// An attribute that a group of spots shares for some time: a campaign with its texts and its logo.
struct SpotAttributeWork {
  // Values that are missing in `attribute` are taken from `known`, an earlier version of the same attribute.
  explicit SpotAttributeWork(const network::records::SpotAttribute& attribute,
                             const SpotAttributeWork* known = nullptr);

  // Takes Unix milliseconds, or 0 for now. Both ends of the period are inclusive.
  bool IsAvailableAt(std::int64_t unixTimeMillisecond) const;
  bool isAvailable() const { return IsAvailableAt(0); }

  std::int32_t id;
  std::string name, description;
  std::int64_t availablePeriodStartTime, availablePeriodEndTime;  // -1: no limit
  std::int32_t logoId;                                            // 0 or less: no logo
  std::string checkinCode;
  std::vector<network::records::SpotCheckinAction> checkinActions;
  std::string spotDescription, spotPictureId;
};

}  // namespace state
