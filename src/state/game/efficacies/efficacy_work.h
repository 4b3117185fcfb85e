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

// An effect on the player that lasts for some time, with its texts in the player's language. The server
// starts and ends it.
struct EfficacyWork {
  EfficacyWork(const masterdata::FieldEfficacyData& row, const masterdata::EfficacyDefine& define);

  std::int32_t id, efficacyKind, efficacyBit;
  std::string name, description;
  std::int32_t downIconId, upIconId;
  std::int32_t value;
  float coefficient;
  std::int32_t minutes;  // how long one item makes it last
};

// Returns the efficacies of a group, in the order of the group's slots. Leaves out all that aren't field
// efficacies, and those that master data doesn't know.
std::vector<EfficacyWork> EfficaciesOf(const masterdata::Database& tables, std::int32_t efficacyGroupId);

}  // namespace state
