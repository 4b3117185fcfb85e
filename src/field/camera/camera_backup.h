#pragma once

#include <array>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <map>
#include <string>
#include <string_view>

#include "engine/scene/object.h"

namespace field {

// Hands the camera's pose from one screen's rig to the next. Keeps poses in the world by name.
class CameraBackup : public engine::Component {
 public:
  // All three nodes of a rig. The first set is what screens hand over; the second one is the field camera's
  // own.
  void SaveTransformTR(const engine::Object& root, const engine::Object& pivot,
                       const engine::Object& viewpoint);
  void SaveTransformTR2(const engine::Object& root, const engine::Object& pivot,
                        const engine::Object& viewpoint);
  void LoadTransformTR(engine::Object& root, engine::Object& pivot, engine::Object& viewpoint) const;
  void LoadTransformTR2(engine::Object& root, engine::Object& pivot, engine::Object& viewpoint) const;

  void SaveTransformTR(std::string_view name, const engine::Object& transform);
  void LoadTransformTR(std::string_view name, engine::Object& transform) const;  // leaves it where unknown

 private:
  using Slots = std::array<const char*, 3>;
  static constexpr Slots kHandOver{"root", "pivot", "viewpoint"},
      kFieldCamera{"root2", "pivot2", "viewpoint2"};
  void Save(const Slots& slots, const std::array<const engine::Object*, 3>& nodes);
  void Load(const Slots& slots, const std::array<engine::Object*, 3>& nodes) const;

  struct Pose {
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};
  };
  std::map<std::string, Pose, std::less<>> poses_;
};

}  // namespace field
