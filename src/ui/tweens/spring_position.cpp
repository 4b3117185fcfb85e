/*
 * Moves an object towards its target in each update, then sets it exactly on the target, disables
 * itself and tells the listeners. Begin adds the component if needed, fills in the target and
 * options and enables it.
 */
#include "ui/tweens/spring_position.h"

#include <glm/geometric.hpp>

#include "framework/maths/interpolate.h"
#include "ui/tweens/place.h"

namespace ui {

using namespace engine;

SpringPosition& SpringPosition::Begin(Object& object, const glm::vec3& target, Options options) {
  auto& spring = object.GetOrAdd<SpringPosition>();
  spring.m_Target = target;
  spring.m_Strength = options.strength.value_or(spring.m_Strength);
  spring.m_WorldSpace = options.worldSpace.value_or(spring.m_WorldSpace);
  if (options.onFinish) {
    spring.onFinish.RemoveAll();
    spring.onFinish.Add(std::move(options.onFinish));
  }
  spring.SetEnabled(true);
  return spring;
}

glm::vec3 SpringPosition::position() const { return m_WorldSpace ? object().position() : PlaceOf(object()); }

void SpringPosition::SetPosition(const glm::vec3& position) {
  if (m_WorldSpace) return object().SetPosition(position);
  SetPlace(object(), position);
}

void SpringPosition::OnUpdate() {
  constexpr float kNear = .001f;  // share of the initial squared distance at which the object has arrived
  const auto squaredWay = [this](const glm::vec3& from) {
    const glm::vec3 way = m_Target - from;
    return glm::dot(way, way);
  };
  const glm::vec3 now = position();
  // Measured at the first update after enabling. A way of 10 gives 100 * .001 = .1, so the object
  // arrives at a distance of about .32. The minimum keeps the result from being 0, which would
  // mean not measured.
  if (threshold_ == 0) threshold_ = std::max(squaredWay(now) * kNear, kNear);
  const glm::vec3 next =
      framework::Interpolate::SpringLerp(now, m_Target, m_Strength, engine::Engine::Current().clock().delta);
  if (squaredWay(next) > threshold_) return SetPosition(next);
  SetPosition(m_Target);
  SetEnabled(false);  // disabled before the listeners are called, which may start it again
  onFinish.Raise();
}

}  // namespace ui
