#pragma once

#include <cstdint>

#include "masterdata/store/database.h"
#include "network/request/shared_records.h"
#include "state/game/reading/reading.h"

namespace state {

// Efficacies as the server tells of them.
inline std::int64_t EndOf(const network::records::FieldEfficacy& efficacy) {
  return std::int64_t{efficacy.applied} + efficacy.expire;
}

// None when master data doesn't know it.
inline masterdata::RowRef<masterdata::FieldEfficacyData> RowOf(
    const masterdata::Database& tables, const network::records::FieldEfficacy& efficacy) {
  return FindRow(tables, &masterdata::Database::GetFieldEfficacyData, "field efficacy",
                 efficacy.fieldEfficacyDataId);
}

}  // namespace state
