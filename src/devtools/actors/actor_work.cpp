#include "devtools/actors/actor_work.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace devtools {

namespace {

bool Roll(int accuracy) {
  static std::mt19937 random{std::random_device()()};
  return std::uniform_int_distribution(0, 99)(random) < accuracy;
}

}  // namespace

int HarmOf(int strength, AttributeType attribute, const ActorWork& by, const ActorWork& on) {
  constexpr float kLeast = .1f;  // a weak defence multiplies the harm by at most ten
  const AttributeFlags flag = FlagsOf(attribute);
  const float dealt = (strength + by.attack.GetValue(flag)) * by.attack.GetCoefficient(flag);
  const float taken = dealt / std::max(kLeast, on.defence.GetCoefficient(flag)) - on.defence.GetValue(flag);
  return std::max(0, static_cast<int>(std::lround(taken)));
}

bool EfficacyWork::BeginEfficacy(const EfficacyTarget& target, bool force) {
  std::vector<ActorWork*> actors;
  if (data.whom != Whom::Other) actors.push_back(&target.myself);
  if (data.whom != Whom::Myself) actors.push_back(&target.other);
  bool succeeded = false;
  for (ActorWork* actor : actors) {
    if (!force && !Roll(data.accuracy)) {
      target.myself.onEfficacyFailed.Raise(*this, *actor);
      continue;
    }
    held_.push_back({actor, (actor->*data.side).Add(data.flags, data.value, data.coefficient)});
    target.myself.onEfficacySucceeded.Raise(*this, *actor);
    succeeded = true;
  }
  return succeeded;
}

void EfficacyWork::EndEfficacy() {
  for (const Handle& handle : held_) (handle.actor->*data.side).Remove(handle.entryId);
  held_.clear();
}

void ExecuteOneShot(EfficacyWorkList& list, const EfficacyTarget& target, bool force) {
  const auto isOneShot = [](const auto& work) {
    return work->data.updateTrigger == EfficacyWork::UpdateTrigger::None;
  };
  for (const auto& work : list) {
    if (isOneShot(work)) work->BeginEfficacy(target, force);
  }
  std::erase_if(list, isOneShot);
}

}  // namespace devtools
