#include "field/actions/action_text.h"

#include <algorithm>
#include <cctype>

#include "engine/scene/maths.h"
#include "masterdata/forms/text.h"

namespace field {

struct ActionLine {
  std::string action;
  float length = 0, from = 0, to = 0;
  std::string kind, name, node;
  float x = 0, y = 0, z = 0, size = 1, height = 0;
  float pitch = 0, yaw = 0, roll = 0;
  bool follows = false, turns = false, faces = false;
  std::string flyTo;
  float flight = 0, arc = 0;
};
BOOST_DESCRIBE_STRUCT(ActionLine, (),
                      (action, length, from, to, kind, name, node, x, y, z, size, height, pitch, yaw, roll,
                       follows, turns, faces, flyTo, flight, arc))

namespace {

glm::quat TurnOf(const ActionLine& line) { return engine::FromEuler({line.pitch, line.yaw, line.roll}); }

template <class Event>
Event& AddEvent(std::vector<Event>& events, const ActionLine& line) {
  Event& event = events.emplace_back();
  event.beginTime = line.from;
  event.endTime = line.to;
  return event;
}

template <class Event>  // Event: an effect event or a particle event
Event& AddEffect(std::vector<Event>& events, const ActionLine& line) {
  Event& event = AddEvent(events, line);
  event.name = line.name;
  event.partName = line.node;
  event.position = {line.x, line.y, line.z};
  event.rotation = TurnOf(line);
  event.scale = glm::vec3(line.size > 0 ? line.size : 1);
  event.followTransition = line.follows;
  event.followRotation = line.turns;
  event.objectVerticalBillboard = line.faces;
  return event;
}

void AddHit(std::vector<HitEventEntity>& events, const ActionLine& line) {
  HitEventEntity& hit = AddEvent(events, line);
  hit.effectName = line.name;
  hit.nodeName = line.node;
  hit.effectPosition = {line.x, line.y, line.z};
  hit.effectRotation = TurnOf(line);
  hit.effectScale = glm::vec3(line.size > 0 ? line.size : 1);
  hit.effectFollowTransition = line.follows;
  hit.effectFollowRotation = line.turns;
  hit.objectVerticalBillboard = line.faces;
}

void AddCollision(std::vector<CollisionEventEntity>& events, const ActionLine& line) {
  CollisionEventEntity& shape = AddEvent(events, line);
  shape.name = line.name;
  shape.collisionType = line.kind;
  std::ranges::transform(line.kind, shape.collisionType.begin(),
                         [](unsigned char c) { return std::toupper(c); });
  shape.size = {line.size, line.height > 0 ? line.height : line.size, line.size};
  shape.position = {line.x, line.y, line.z};
  shape.rotation = TurnOf(line);
  shape.partName = line.node;
}

void Add(ActionEntity& action, const ActionLine& line) {
  constexpr std::string_view kShapes[] = {"sphere", "box", "capsule"};
  if (line.kind == "motion") {
    AddEvent(action.animations, line).name = line.name;
  } else if (line.kind == "sound") {
    AddEvent(action.sounds, line).soundId = line.name;
  } else if (line.kind == "effect") {
    AddEffect(action.effects, line);
  } else if (line.kind == "flight") {
    ParticleEventEntity& flight = AddEffect(action.particles, line);
    flight.moveTime = line.flight;
    flight.moveEnd = line.flyTo;
    flight.moveMiddleNodes = {{.5f, {0, line.arc, 0}}};
  } else if (line.kind == "hit") {
    AddHit(action.hits, line);
  } else if (std::ranges::count(kShapes, line.kind) > 0) {
    AddCollision(action.collisions, line);
  } else {
    throw masterdata::TableError(line.action + ": there is no kind of event \"" + line.kind + "\"");
  }
}

}  // namespace

ContentEntity ReadActionText(std::string_view text) {
  ContentEntity content;
  for (const ActionLine& line : masterdata::ReadText<ActionLine>(text)) {
    auto action = std::ranges::find(content.actions, line.action, &ActionEntity::name);
    if (action == content.actions.end()) {
      action = content.actions.insert(action, ActionEntity());
      action->name = line.action;
    }
    action->totalTime = std::max(action->totalTime, line.length);
    Add(*action, line);
  }
  return content;
}

}  // namespace field
