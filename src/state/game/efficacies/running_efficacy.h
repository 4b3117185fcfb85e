#pragma once

#include <cstdint>

#include "masterdata/store/database.h"
#include "network/request/shared_records.h"
#include "state/game/reading/reading.h"

namespace state {

// Returns when an efficacy ends, in Unix seconds.
inline std::int64_t EndOf(const network::records::FieldEfficacy& efficacy) {
  return std::int64_t{efficacy.applied} + efficacy.expire;
}

// Returns the efficacy's row, or null if master data doesn't know it.
inline masterdata::RowRef<masterdata::FieldEfficacyData> RowOf(
    const masterdata::Database& tables, const network::records::FieldEfficacy& efficacy) {
  return FindRow(tables, &masterdata::Database::GetFieldEfficacyData, "field efficacy",
                 efficacy.fieldEfficacyDataId);
}

}  // namespace state
