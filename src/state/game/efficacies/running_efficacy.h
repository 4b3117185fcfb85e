#pragma once

#include <cstdint>

#include "masterdata/tables/efficacies.h"
#include "network/request/shared_records.h"
#include "state/game/reading/reading.h"

namespace App::Work {

// Efficacies as the server tells of them.
inline std::int64_t EndOf(const Network::Entity::FieldEfficacy& efficacy) {
  return std::int64_t{efficacy.applied} + efficacy.expire;
}

// None when master data doesn't know it.
inline Data::RowRef<Data::FieldEfficacyData> RowOf(const Network::Entity::FieldEfficacy& efficacy) {
  return FindRow(&Data::Database::GetFieldEfficacyData, "field efficacy", efficacy.fieldEfficacyDataId);
}

}  // namespace App::Work
