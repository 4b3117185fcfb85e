#pragma once

#include <string>

#include "engine/scene/event.h"
#include "state/game/efficacies/efficacy_buffer.h"

namespace state {

// Whoever efficacies can act on.
class IEfficacyActor {
 public:
  virtual ~IEfficacyActor() = default;
  virtual void SucceedEfficacy(int kind, int bit) = 0;
  virtual void FailEfficacy(int kind, int bit) = 0;
  virtual const std::string& debugEfficacyName() const = 0;
};

// Base of the actors: tells its listeners how efficacies went, as kind and bit.
class ActorWork : public IEfficacyActor {
 public:
  virtual const std::string& name() const = 0;

  void SucceedEfficacy(int kind, int bit) override { onEfficacySucceeded.Raise(kind, bit); }
  void FailEfficacy(int kind, int bit) override { onEfficacyFailed.Raise(kind, bit); }
  const std::string& debugEfficacyName() const override { return name(); }

  engine::Event<int, int> onEfficacySucceeded, onEfficacyFailed;

 protected:
  AttributeBuffer m_AttributeAttackBuffer, m_AttributeDefenceBuffer;
};

}  // namespace state
