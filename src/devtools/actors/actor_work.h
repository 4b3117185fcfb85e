#pragma once

#include <memory>
#include <string>
#include <vector>

#include "devtools/actors/attributes.h"
#include "engine/scene/event.h"

namespace devtools {

class EfficacyWork;

// An actor that can hit and be hit.
struct ActorWork {
  AttributeBuffer attack, defence;
  // Raised for an efficacy that this actor has started, with its target.
  engine::Event<const EfficacyWork&, const ActorWork&> onEfficacySucceeded, onEfficacyFailed;
};

// Returns the harm of a hit with this strength, at least 0. The attacker's attributes raise it, and the
// target's defence lowers it.
int HarmOf(int strength, AttributeType attribute, const ActorWork& by, const ActorWork& on);

struct EfficacyTarget {
  ActorWork &myself, &other;  // the actor that starts the efficacy, and its opponent
};

// Changes the attack or defence of its targets between the calls of BeginEfficacy and EndEfficacy.
class EfficacyWork {
 public:
  enum class Whom { Myself, Other, All };
  enum class UpdateTrigger { None, Time };  // None: applied here, once; Time: timed by the server
  struct Data {
    std::string name;
    Whom whom = Whom::Other;
    AttributeBuffer ActorWork::* side = &ActorWork::defence;
    AttributeFlags flags = kAllAttributes;
    int value = 0;
    float coefficient = 0;
    int accuracy = 100;  // percent
    UpdateTrigger updateTrigger = UpdateTrigger::None;
  };

  explicit EfficacyWork(Data data) : data(std::move(data)) {}

  const Data data;

  // Applies the efficacy to its targets, each by chance unless `force` is set. Returns whether it took effect
  // on any of them.
  bool BeginEfficacy(const EfficacyTarget& target, bool force);
  void EndEfficacy();

 private:
  struct Handle {
    ActorWork* actor;
    int entryId;
  };
  std::vector<Handle> held_;
};

using EfficacyWorkList = std::vector<std::shared_ptr<EfficacyWork>>;

// Starts the efficacies that take effect once, and removes them from the list.
void ExecuteOneShot(EfficacyWorkList& list, const EfficacyTarget& target, bool force);

}  // namespace devtools
