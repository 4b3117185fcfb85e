#include "field/camera/transform_parameter.h"

#include <algorithm>

#include "engine/scene/maths.h"
#include "engine/scene/object.h"
#include "framework/maths/angle_utilities.h"
#include "framework/maths/vector_extensions.h"

namespace field {

using framework::VectorExtensions::EqualsField;

TransformParameter::TransformParameter(const engine::Object& node)
    : TransformParameter(node.localPosition(), glm::vec2(engine::ToEuler(node.localRotation()))) {}

bool TransformParameter::EaseAmount(float share) {
  const glm::vec3 next = engine::Lerp(amount, idealAmount, share);
  if (EqualsField(next, amount)) return false;
  amount = next;
  return true;
}

bool TransformParameter::EaseAngle(float share, const AngleLimits& pitch) {
  const glm::vec2 from = framework::AngleUtilities::CorrectAngle(angle, idealAngle);
  glm::vec2 next = engine::Lerp(from, idealAngle, share);
  next.x = std::clamp(next.x, pitch.min, pitch.max);
  if (EqualsField(next, angle)) return false;
  angle = next;
  return true;
}

}  // namespace field
