#include "state/game/efficacies/efficacy_work.h"

#include "masterdata/store/database.h"
#include "masterdata/tables/efficacies.h"
#include "state/game/reading/reading.h"

namespace state {

using masterdata::Database;

EfficacyWork::EfficacyWork(const masterdata::FieldEfficacyData& row, const masterdata::EfficacyDefine& define)
    : id(row.id),
      efficacyKind(define.efficacyKind),
      efficacyBit(define.bit),
      name(ServerText(row.nameTextId)),
      description(ServerText(row.descriptionTextId)),
      downIconId(define.efficacyDownSpriteIndex),
      upIconId(define.efficacyUpSpriteIndex),
      value(row.efficacyValue),
      coefficient(row.efficacyCoefficient),
      minutes(row.efficacyDuration) {}

std::vector<EfficacyWork> EfficaciesOf(const Database& tables, std::int32_t efficacyGroupId) {
  std::vector<EfficacyWork> efficacies;
  const auto group = efficacyGroupId == 0
                         ? nullptr
                         : FindRow(tables, &Database::GetEfficacyGroup, "efficacy group", efficacyGroupId);
  if (!group) return efficacies;
  for (const auto& [efficacyClass, id] : {std::pair(group->efficacyClass1, group->efficacyDataId1),
                                          std::pair(group->efficacyClass2, group->efficacyDataId2),
                                          std::pair(group->efficacyClass3, group->efficacyDataId3)}) {
    if (efficacyClass != static_cast<int>(masterdata::EfficacyClass::Field) || id == 0) continue;
    const auto row = FindRow(tables, &Database::GetFieldEfficacyData, "field efficacy", id);
    const auto define =
        row ? FindRow(tables, &Database::GetEfficacyDefine, "efficacy definition", row->efficacyDefineId)
            : nullptr;
    if (define) efficacies.emplace_back(*row, *define);
  }
  return efficacies;
}

}  // namespace state
