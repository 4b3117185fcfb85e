#include "engine/scene/body.h"

namespace engine {

void Body::OnEnable() {
  stepping_ = Engine::Current().At(Moment::FixedStep, [this] { Step(); });
}

void Body::OnDisable() {
  stepping_.reset();
  position_.reset();
  rotation_.reset();
}

void Body::Step() {
  if (position_) object().SetPosition(*position_);
  if (rotation_) object().SetRotation(*rotation_);
  position_.reset();
  rotation_.reset();
}

}  // namespace engine
