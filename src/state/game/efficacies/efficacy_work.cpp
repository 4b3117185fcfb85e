#include "state/game/efficacies/efficacy_work.h"

#include <algorithm>
#include <random>
#include <stdexcept>

#include "state/game/reading/reading.h"

namespace state {

using masterdata::Database;

namespace {

[[noreturn]] void NotImplemented(const std::string& name) {
  throw std::logic_error("the efficacy \"" + name + "\" can't be executed");
}

bool Roll(int accuracy) {
  static std::mt19937 random{std::random_device()()};
  return std::uniform_int_distribution(0, 99)(random) < accuracy;
}

bool IsField(int classId, std::int32_t dataId) {
  return classId == static_cast<int>(masterdata::EfficacyClass::Field) && dataId != 0;
}

}  // namespace

EfficacyWork::EfficacyWork(const masterdata::FieldEfficacyData& data,
                           const masterdata::EfficacyDefine& define)
    : name(ServerText(data.nameTextId)),
      description(ServerText(data.descriptionTextId)),
      id(data.id),
      efficacyKind(define.efficacyKind),
      efficacyBit(define.bit),
      downIconId(define.efficacyDownSpriteIndex),
      upIconId(define.efficacyUpSpriteIndex) {}

void EfficacyWork::ExecuteOneShot(const EfficacyTarget&, bool) { NotImplemented(name); }
void EfficacyWork::ExecuteAttack(const EfficacyTarget&, bool) { NotImplemented(name); }
void EfficacyWork::ExecuteTurn(int, const EfficacyTarget&, bool) { NotImplemented(name); }

bool EfficacyWork::BeginEfficacy(const EfficacyTarget& target, bool force) {
  std::vector<IEfficacyActor*> actors;
  if (targetId() != EfficacyTargetType::Other) actors.push_back(target.myself);
  if (targetId() != EfficacyTargetType::Myself) actors.push_back(target.other);
  // The server runs these two.
  const auto kind = static_cast<masterdata::EfficacyKind>(efficacyKind);
  const bool isServers =
      kind == masterdata::EfficacyKind::GoldUp || kind == masterdata::EfficacyKind::CircleRangeUp;
  bool succeeded = false;
  for (IEfficacyActor* actor : actors) {
    if (actor == nullptr || target.myself == nullptr) break;
    if (!force && !Roll(accuracy())) {
      target.myself->FailEfficacy(efficacyKind, efficacyBit);
      continue;
    }
    if (isServers) break;
    m_HandleList.push_back({actor, 0});
    target.myself->SucceedEfficacy(efficacyKind, efficacyBit);
    succeeded = true;
  }
  return succeeded;
}

void EfficacyFactory::CreateEfficacyWork(EfficacyWorkList& list, std::int32_t efficacyGroupId) {
  if (efficacyGroupId == 0) return;
  const auto group = FindRow(&Database::GetEfficacyGroup, "efficacy group", efficacyGroupId);
  if (!group) return;
  for (const EfficacySlot& slot : SlotsOf(*group)) {
    if (auto work = CreateEfficacyWork(slot.classId, slot.dataId)) list.push_back(std::move(work));
  }
}

std::shared_ptr<EfficacyWork> EfficacyFactory::CreateEfficacyWork(int classId, std::int32_t dataId) {
  const auto define = DefineOf(classId, dataId);
  if (!define) return nullptr;
  return std::make_shared<EfficacyFieldWork>(*Database::instance()->GetFieldEfficacyData(dataId), *define);
}

void EfficacyExecutor::ExecuteOneShot(EfficacyWorkList& list, const EfficacyTarget& target, bool force) {
  const auto isOneShot = [](const auto& work) {
    return work->updateTrigger() == EfficacyUpdateTrigger::None;
  };
  for (const auto& work : list) {
    if (isOneShot(work)) work->ExecuteOneShot(target, force);
  }
  std::erase_if(list, isOneShot);
}

std::array<EfficacySlot, 3> SlotsOf(const masterdata::EfficacyGroup& group) {
  return {{{group.efficacyClass1, group.efficacyDataId1},
           {group.efficacyClass2, group.efficacyDataId2},
           {group.efficacyClass3, group.efficacyDataId3}}};
}

masterdata::RowRef<masterdata::EfficacyDefine> DefineOf(int classId, std::int32_t dataId) {
  if (!IsField(classId, dataId)) return nullptr;
  const auto data = FindRow(&Database::GetFieldEfficacyData, "field efficacy", dataId);
  return data ? FindRow(&Database::GetEfficacyDefine, "efficacy definition", data->efficacyDefineId)
              : nullptr;
}

}  // namespace state
