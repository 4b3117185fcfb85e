#pragma once

#include <array>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <map>
#include <string>
#include <string_view>

#include "engine/scene/object.h"

namespace field {

// Keeps camera poses in the world by name, and hands the pose of one screen's rig to the next.
class CameraBackup : public engine::Component {
 public:
  // Save and load all three nodes of a rig. The first set is for handing over between screens; the second one
  // (TR2) is the field camera's own.
  void SaveTransformTR(const engine::Object& root, const engine::Object& pivot,
                       const engine::Object& viewpoint);
  void SaveTransformTR2(const engine::Object& root, const engine::Object& pivot,
                        const engine::Object& viewpoint);
  void LoadTransformTR(engine::Object& root, engine::Object& pivot, engine::Object& viewpoint) const;
  void LoadTransformTR2(engine::Object& root, engine::Object& pivot, engine::Object& viewpoint) const;

  void SaveTransformTR(std::string_view name, const engine::Object& transform);
  void LoadTransformTR(std::string_view name, engine::Object& transform) const;  // ignores unknown names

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
