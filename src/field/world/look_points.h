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
  virtual std::string name() const = 0;  // of this one alone
  virtual glm::vec3 lookPosition() const = 0;
};

// Knows what is worth looking at. Owners register their points while these can be seen.
class LookPointManager : public engine::Component {
 public:
  void AddLookPoint(ILookPoint& lookPoint);  // the first one of a name stays
  void RemoveLookPoint(const ILookPoint& lookPoint);

  // The nearest one within the radius.
  std::optional<glm::vec3> GetLookPoint(const glm::vec3& position, float radius) const;

 private:
  BlockDictionary<ILookPoint> points_;
};

}  // namespace field
