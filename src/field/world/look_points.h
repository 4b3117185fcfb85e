#pragma once

#include <glm/vec3.hpp>
#include <optional>
#include <string>

#include "engine/scene/component.h"
#include "field/world/block_dictionary.h"

namespace field {

// Something that characters turn their heads to. Implemented by components.
struct ILookPoint {
  virtual ~ILookPoint() = default;
  virtual std::string name() const = 0;  // unique
  virtual glm::vec3 lookPosition() const = 0;
};

// Keeps the points that are worth looking at. Their owners register them while they are visible.
class LookPointManager : public engine::Component {
 public:
  void AddLookPoint(ILookPoint& lookPoint);  // ignored if the name is taken
  void RemoveLookPoint(const ILookPoint& lookPoint);

  // Returns the nearest point within the radius.
  std::optional<glm::vec3> GetLookPoint(const glm::vec3& position, float radius) const;

 private:
  BlockDictionary<ILookPoint> points_;
};

}  // namespace field
