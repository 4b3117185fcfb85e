/*
 * Turns the events of an action into timed calls to a receiver. Setup packs each event into a pair
 * of start and finish closures, Update fires those whose time has come, and Release finishes the
 * whole list. Receivers may start or stop actions from within a call, so the list is shared, and
 * its pointer tells whether the action is still the same.
 */
#include "field/actions/action_executor.h"

#include <glm/gtc/quaternion.hpp>

namespace field {

namespace {

using Effect = IReceiver::Effect;

CollisionParameter ParameterOf(const CollisionEventEntity& e) {
  return {.name = e.name,
          .collisionType = e.collisionType,
          .position = e.position,
          .rotation = e.rotation,
          .scale = glm::vec3(1),
          .center = e.center,
          .size = e.size,
          .partName = e.partName};
}

EffectParameter ParameterOf(const HitEventEntity& e) {
  return {.name = e.effectName,
          .position = e.effectPosition,
          .rotation = e.effectRotation,
          .scale = e.effectScale,
          .followPosition = e.effectFollowTransition,
          .followRotation = e.effectFollowRotation,
          .objectVerticalBillboard = e.objectVerticalBillboard};
}

// Hit events don't come here, as the overload for their exact type takes precedence.
template <class Entity>  // Entity: an effect event or a particle event
EffectParameter ParameterOf(const Entity& e) {
  return {.name = e.name,
          .position = e.position,
          .rotation = e.rotation,
          .scale = e.scale,
          .followPosition = e.followTransition,
          .followRotation = e.followRotation,
          .objectVerticalBillboard = e.objectVerticalBillboard};
}

}  // namespace

bool CollisionParameter::operator==(const CollisionParameter& o) const {
  // For unit quaternions the dot product is the cosine of half the angle between them, so turns
  // less than about 0.16 degrees apart count as equal. The other members must match exactly.
  constexpr float kSameTurn = .999999f;
  return name == o.name && collisionType == o.collisionType && partName == o.partName &&
         position == o.position && scale == o.scale && center == o.center && size == o.size &&
         glm::dot(rotation, o.rotation) > kSameTurn;
}

void ActionExecutor::Setup(const ActionEntity& action, IReceiver& receiver) {
  // The old action's finish calls go out before any state of the new one is set.
  Release();
  actionName_ = action.name;
  totalTime_ = action.totalTime;
  elapsedTime_ = 0;

  const auto events = std::make_shared<Events>();
  const auto add = [&](const EventEntity& e, std::function<void()> start, std::function<void()> finish) {
    events->push_back({e.beginTime, e.endTime, std::move(start), std::move(finish)});
  };
  // Capturing the reference by copy would copy the receiver itself, so the closures hold a
  // pointer. The receiver must outlive the action.
  IReceiver* const to = &receiver;
  for (const auto& e : action.animations) {
    // Finish can be called twice, at the event's end and again by Release. The flag inside the
    // closure silences the second call. Collisions and effects have no flag, so their receivers
    // must accept a repeated finish, or one without a start.
    add(
        e, [=, name = e.name] { to->NotifyAnimationStart(name); },
        [=, name = e.name, finished = false]() mutable {
          if (!std::exchange(finished, true)) to->NotifyAnimationFinish(name);
        });
  }
  for (const auto& e : action.collisions) {
    const CollisionParameter collision = ParameterOf(e);
    add(e, [=] { to->NotifyCollisionStart(collision); }, [=] { to->NotifyCollisionFinish(collision); });
  }
  for (const auto& e : action.sounds) add(e, [=, id = e.soundId] { to->NotifyPlaySound(id); }, nullptr);
  for (const auto& e : action.effects) {
    // Both closures share this one object, so what the start call leaves in it is what the finish
    // call gets.
    const auto effect = std::make_shared<Effect>();
    add(
        e, [=, p = ParameterOf(e), node = e.partName] { to->NotifyEffectStart(*effect, p, node); },
        [=] { to->NotifyEffectFinish(*effect); });
  }
  for (const auto& e : action.hits) {
    const auto effect = std::make_shared<Effect>();
    add(
        e,
        [=, p = ParameterOf(e), node = e.nodeName, sound = e.soundId] {
          to->NotifyHitStart(*effect, p, node, sound);
          to->NotifyPlaySound(sound);
        },
        [=] { to->NotifyHitFinish(*effect); });
  }
  for (const auto& e : action.particles) {
    const auto effect = std::make_shared<Effect>();
    EffectParameter p = ParameterOf(e);
    // Only the first middle node counts, and only its y: nodes at heights 2 and 5 give 2, and no
    // nodes give 0.
    p.movingSetting = {.time = e.moveTime,
                       .height = e.moveMiddleNodes.empty() ? 0 : e.moveMiddleNodes.front().position.y,
                       .endNodeOffset = e.destinationOffset,
                       .endNodeName = e.moveEnd};
    add(
        e,
        [=, node = e.partName, argument = e.argument] {
          to->NotifyParticleStart(*effect, p, node, argument);
        },
        [=] { to->NotifyParticleFinish(*effect); });
  }
  for (const auto& e : action.strings) add(e, [=, name = e.name] { to->NotifyString(name); }, nullptr);
  events_ = events;
}

void ActionExecutor::Update(float deltaTime) {
  const auto events = events_;  // kept alive, because a receiver may start another action
  if (events == nullptr) return;
  const float before = elapsedTime_, now = elapsedTime_ += deltaTime;
  // The step includes its beginning but not its end, so that a time falls into just one step. With
  // steps of .5, an event at .5 fires in the second update, and one at 0 in the first.
  const auto comes = [&](float time) { return before <= time && time < now; };
  // Events run in the order of the list, grouped by kind, not sorted by time.
  for (const Event& event : *events) {
    if (comes(event.begin)) event.start();
    // The local pointer keeps the old list alive, so a new list can't have the same address. If
    // they differ, the elapsed time no longer belongs to this list.
    if (events_ != events) return;
    if (comes(event.end) && event.finish) event.finish();
    if (events_ != events) return;
  }
  if (elapsedTime_ < totalTime_) return;
  // This also finishes events that end exactly at the total time, which the test above leaves out.
  // The executor is idle before the callback runs, which may thus set up the next action.
  Release();
  // The copy keeps the function alive if it replaces onFinished while it runs.
  if (const auto call = onFinished) call();
}

void ActionExecutor::Release() {
  // Cleared before the calls, so that a receiver that calls Release or Setup from a finish doesn't
  // finish this list again.
  const auto events = std::exchange(events_, nullptr);
  if (events == nullptr) return;
  for (const Event& event : *events) {
    if (event.finish) event.finish();
  }
}

}  // namespace field
