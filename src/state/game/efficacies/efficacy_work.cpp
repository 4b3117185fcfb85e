#include "state/game/efficacies/efficacy_work.h"

#include "masterdata/store/database.h"
#include "masterdata/tables/efficacies.h"
#include "state/game/reading/reading.h"

namespace state {

using masterdata::Database;

EfficacyWork::EfficacyWork(const masterdata::FieldEfficacyData& data,
                           const masterdata::EfficacyDefine& define)
    : id(data.id),
      efficacyKind(define.efficacyKind),
      efficacyBit(define.bit),
      name(ServerText(data.nameTextId)),
      description(ServerText(data.descriptionTextId)),
      downIconId(define.efficacyDownSpriteIndex),
      upIconId(define.efficacyUpSpriteIndex),
      value(data.efficacyValue),
      coefficient(data.efficacyCoefficient) {}

std::vector<EfficacyWork> EfficaciesOf(const Database& tables, std::int32_t efficacyGroupId) {
  std::vector<EfficacyWork> works;
  const auto group = efficacyGroupId == 0
                         ? nullptr
                         : FindRow(tables, &Database::GetEfficacyGroup, "efficacy group", efficacyGroupId);
  if (!group) return works;
  for (const auto& [efficacyClass, id] : {std::pair(group->efficacyClass1, group->efficacyDataId1),
                                          std::pair(group->efficacyClass2, group->efficacyDataId2),
                                          std::pair(group->efficacyClass3, group->efficacyDataId3)}) {
    if (efficacyClass != static_cast<int>(masterdata::EfficacyClass::Field) || id == 0) continue;
    const auto data = FindRow(tables, &Database::GetFieldEfficacyData, "field efficacy", id);
    const auto define =
        data ? FindRow(tables, &Database::GetEfficacyDefine, "efficacy definition", data->efficacyDefineId)
             : nullptr;
    if (define) works.emplace_back(*data, *define);
  }
  return works;
}

}  // namespace state
