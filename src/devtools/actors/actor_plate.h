#pragma once

#include "devtools/actors/actor_work.h"
#include "devtools/actors/attribute_icons.h"

namespace devtools {

// Tells in signs what an actor hits better with, what it stands well, and what badly.
class ActorPlate : public engine::Component {
 public:
  engine::Wired<AttributeIconList> m_Attack{"m_Attack"}, m_Strong{"m_Strong"}, m_Weak{"m_Weak"};

  void Show(const ActorWork& actor);
};

// The plate has a size of its own.
ActorPlate& AddActorPlate(engine::Object& parent, const std::string& name);

}  // namespace devtools
