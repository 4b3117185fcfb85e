#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace masterdata {
class Database;
struct EfficacyDefine;
struct FieldEfficacyData;
}  // namespace masterdata

namespace state {

// An efficacy as the player reads of it. It runs for a time, and the server runs it.
struct EfficacyWork {
  EfficacyWork(const masterdata::FieldEfficacyData& row, const masterdata::EfficacyDefine& define);

  std::int32_t id, efficacyKind, efficacyBit;
  std::string name, description;
  std::int32_t downIconId, upIconId;
  std::int32_t value;
  float coefficient;
};

// What something with this efficacy group brings, in the order of the group's slots. Only efficacies of the
// field count, and those that master data knows.
std::vector<EfficacyWork> EfficaciesOf(const masterdata::Database& tables, std::int32_t efficacyGroupId);

}  // namespace state
