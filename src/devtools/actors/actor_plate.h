#pragma once

#include "devtools/actors/actor_work.h"
#include "devtools/actors/attribute_icons.h"

namespace devtools {

// Shows an actor's attributes as icons: the strong ones of its attack, and the strong and weak ones of its
// defence.
class ActorPlate : public engine::Component {
 public:
  engine::Wired<AttributeIconList> m_Attack{"m_Attack"}, m_Strong{"m_Strong"}, m_Weak{"m_Weak"};

  void Show(const ActorWork& actor);
};

// Adds a plate with a fixed size.
ActorPlate& AddActorPlate(engine::Object& parent, const std::string& name);

}  // namespace devtools
