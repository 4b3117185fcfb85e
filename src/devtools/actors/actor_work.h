#pragma once

#include <memory>
#include <string>
#include <vector>

#include "devtools/actors/attributes.h"
#include "engine/scene/event.h"

namespace devtools {

class EfficacyWork;

// Somebody who hits and is hit.
struct ActorWork {
  AttributeBuffer attack, defence;
  // Raised for an effect that this actor has begun, with the one who is under it.
  engine::Event<const EfficacyWork&, const ActorWork&> onEfficacySucceeded, onEfficacyFailed;
};

// What a hit of this strength costs, never less than nothing: the one raises it by what he hits better with,
// the other lowers it by what he stands better.
int HarmOf(int strength, AttributeType attribute, const ActorWork& by, const ActorWork& on);

struct EfficacyTarget {
  ActorWork &myself, &other;  // who begins it, and whom he faces
};

// Changes what actors deal out or stand, from its beginning to its end.
class EfficacyWork {
 public:
  enum class Whom { Myself, Other, All };
  enum class UpdateTrigger { None, Time };  // acts at once; or runs on the map, by the server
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

  // Takes hold of those it is for, each by his own luck unless it is forced. True when it has one.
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

// Begins those that act at once, and takes them off the list.
void ExecuteOneShot(EfficacyWorkList& list, const EfficacyTarget& target, bool force);

}  // namespace devtools
