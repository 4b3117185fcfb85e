#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <string>
#include <string_view>
#include <vector>

// Action data: what a figure shows and plays during each of its actions, made with the action editor. Times
// are in seconds from the start of the action. A file holds the values of the members in the order of their
// declaration, without names.
namespace field {

struct EventEntity {
  float beginTime = 0, endTime = 0;
  std::int32_t layer = 0;  // row in the action editor
};
BOOST_DESCRIBE_STRUCT(EventEntity, (), (beginTime, endTime, layer))

struct AnimationEventEntity : EventEntity {
  std::string name;
};
BOOST_DESCRIBE_STRUCT(AnimationEventEntity, (EventEntity), (name))

struct CollisionEventEntity : EventEntity {
  std::string name, collisionType;
  glm::vec3 center{0}, size{0}, position{0};
  glm::quat rotation{1, 0, 0, 0};
  std::string partName;  // the node that the volume is attached to
};
BOOST_DESCRIBE_STRUCT(CollisionEventEntity, (EventEntity),
                      (name, collisionType, center, size, position, rotation, partName))

struct SoundEventEntity : EventEntity {
  std::string soundId;
};
BOOST_DESCRIBE_STRUCT(SoundEventEntity, (EventEntity), (soundId))

struct EffectEventEntity : EventEntity {
  std::string name;
  glm::vec3 position{0};
  glm::quat rotation{1, 0, 0, 0};
  glm::vec3 scale{1};
  std::string partName;
  bool followTransition = false, followRotation = false, objectVerticalBillboard = false;
};
BOOST_DESCRIBE_STRUCT(EffectEventEntity, (EventEntity),
                      (name, position, rotation, scale, partName, followTransition, followRotation,
                       objectVerticalBillboard))

// A value for the action editor. The game ignores it.
struct FloatEventEntity : EventEntity {
  std::string name;
  float value = 0;
};
BOOST_DESCRIBE_STRUCT(FloatEventEntity, (EventEntity), (name, value))

struct HitEventEntity : EventEntity {
  std::string nodeName, effectName;
  bool effectFollowTransition = false, effectFollowRotation = false, objectVerticalBillboard = false;
  glm::vec3 effectPosition{0};
  glm::quat effectRotation{1, 0, 0, 0};
  glm::vec3 effectScale{1};
  std::string soundId;
};
BOOST_DESCRIBE_STRUCT(HitEventEntity, (EventEntity),
                      (nodeName, effectName, effectFollowTransition, effectFollowRotation,
                       objectVerticalBillboard, effectPosition, effectRotation, effectScale, soundId))

struct IntEventEntity : EventEntity {
  std::string name;
  std::int32_t value = 0;
};
BOOST_DESCRIBE_STRUCT(IntEventEntity, (EventEntity), (name, value))

struct MovingPathNodeEntity {
  float rate = 0;
  glm::vec3 position{0};
};
BOOST_DESCRIBE_STRUCT(MovingPathNodeEntity, (), (rate, position))

// An effect that travels from one node to another.
struct ParticleEventEntity : EventEntity {
  std::string name, argument;
  glm::vec3 position{0};
  glm::quat rotation{1, 0, 0, 0};
  glm::vec3 scale{1};
  std::string partName;
  bool followTransition = false, followRotation = false, objectVerticalBillboard = false;
  float moveTime = 0;
  std::string moveType, moveEnd;
  bool lookDestination = false;
  std::vector<MovingPathNodeEntity> moveMiddleNodes;
  glm::vec3 destinationOffset{0};
};
BOOST_DESCRIBE_STRUCT(ParticleEventEntity, (EventEntity),
                      (name, argument, position, rotation, scale, partName, followTransition, followRotation,
                       objectVerticalBillboard, moveTime, moveType, moveEnd, lookDestination, moveMiddleNodes,
                       destinationOffset))

struct StringEventEntity : EventEntity {
  std::string name;
};
BOOST_DESCRIBE_STRUCT(StringEventEntity, (EventEntity), (name))

struct ActionEntity {
  std::string name;
  float totalTime = 0;
  std::vector<AnimationEventEntity> animations;
  std::vector<CollisionEventEntity> collisions;
  std::vector<SoundEventEntity> sounds;
  std::vector<EffectEventEntity> effects;
  std::vector<FloatEventEntity> floats;
  std::vector<HitEventEntity> hits;
  std::vector<IntEventEntity> ints;
  std::vector<ParticleEventEntity> particles;
  std::vector<StringEventEntity> strings;
};
BOOST_DESCRIBE_STRUCT(ActionEntity, (),
                      (name, totalTime, animations, collisions, sounds, effects, floats, hits, ints,
                       particles, strings))

struct ContentEntity {
  std::vector<ActionEntity> actions;
};
BOOST_DESCRIBE_STRUCT(ContentEntity, (), (actions))

// Parses an action file. Throws masterdata::TableError if the bytes end too soon or a count is impossible.
ContentEntity ReadActions(std::string_view bytes);

// Adds the action files to the game's resources, for Load<ContentEntity>("ActionData/Players/player").
void AddActionFiles();

}  // namespace field
