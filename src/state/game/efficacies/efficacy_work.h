#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "masterdata/store/table.h"
#include "masterdata/tables/efficacies.h"
#include "state/game/efficacies/actor_work.h"

namespace state {

enum class EfficacyTargetType : std::int32_t { Myself = 10000001, Other = 10000002, All = 10000003 };
enum class EfficacyUpdateTrigger { None, Time };

struct EfficacyTarget {
  IEfficacyActor* myself = nullptr;
  IEfficacyActor* other = nullptr;
};

// An efficacy that an item brings: its texts and icons, and the actors that it holds. The base acts in no way
// of its own; the field's efficacies run by time, on the server.
class EfficacyWork {
 public:
  EfficacyWork(const masterdata::FieldEfficacyData& data, const masterdata::EfficacyDefine& define);
  virtual ~EfficacyWork() = default;

  const std::string name, description;
  const std::int32_t id, efficacyKind, efficacyBit;
  const std::int32_t downIconId, upIconId;
  std::int32_t iconId() const { return value() > 0 || coefficient() > 0 ? upIconId : downIconId; }

  // Throw std::logic_error: no kind of this game acts at once, on attack or by turns.
  virtual void ExecuteOneShot(const EfficacyTarget& target, bool force);
  virtual void ExecuteAttack(const EfficacyTarget& target, bool force);
  virtual void ExecuteTurn(int deltaTurn, const EfficacyTarget& target, bool force);

  virtual int GetTurn() const { return 0; }
  virtual EfficacyTargetType targetId() const { return EfficacyTargetType::Myself; }
  virtual EfficacyUpdateTrigger updateTrigger() const { return EfficacyUpdateTrigger::None; }
  virtual std::int32_t value() const { return 0; }
  virtual float coefficient() const { return 0; }
  virtual int accuracy() const { return 100; }  // percent

  // Takes hold of the targeted actors, each by its own roll unless forced; true when it has one.
  bool BeginEfficacy(const EfficacyTarget& target, bool force);
  void EndEfficacy() { m_HandleList.clear(); }
  void Kill() { EndEfficacy(); }

 private:
  struct Handle {
    IEfficacyActor* actor;
    std::int32_t entryId;
  };
  std::vector<Handle> m_HandleList;
};

// One that the server runs for a time.
class EfficacyFieldWork : public EfficacyWork {
 public:
  using EfficacyWork::EfficacyWork;
  EfficacyUpdateTrigger updateTrigger() const override { return EfficacyUpdateTrigger::Time; }
};

using EfficacyWorkList = std::vector<std::shared_ptr<EfficacyWork>>;

struct EfficacyFactory {
  // Appends the efficacies of a group, in the order of its slots.
  static void CreateEfficacyWork(EfficacyWorkList& list, std::int32_t efficacyGroupId);
  // None for anything but an efficacy of the field.
  static std::shared_ptr<EfficacyWork> CreateEfficacyWork(int classId, std::int32_t dataId);
};

struct EfficacyExecutor {
  // Runs those that act at once, and takes them off the list.
  static void ExecuteOneShot(EfficacyWorkList& list, const EfficacyTarget& target, bool force);
};

// A running efficacy as the views of icons take it.
struct EfficacyIconWork {
  std::int32_t efficacyKind = 0, iconType = 0;
  std::int64_t appliedTime = 0, expireTime = 0;
  std::string name, description;
};

// The three slots of a group.
struct EfficacySlot {
  int classId;
  std::int32_t dataId;
};
std::array<EfficacySlot, 3> SlotsOf(const masterdata::EfficacyGroup& group);
// The kind of a slot's efficacy; none unless it is one of the field that master data knows.
masterdata::RowRef<masterdata::EfficacyDefine> DefineOf(int classId, std::int32_t dataId);

}  // namespace state
