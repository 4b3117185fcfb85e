#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <map>
#include <string>
#include <string_view>

#include "framework/objects/singleton.h"

namespace field {

// Hands the camera's pose from one screen's rig to the next. Keeps poses in the world by name.
class CameraBackup : public framework::SingletonBehaviour<CameraBackup> {
 public:
  // All three nodes of a rig. The first set is what screens hand over; the second one is the field camera's
  // own. Nothing happens while there is no backup.
  static void SaveTransformTR(const engine::Object& root, const engine::Object& pivot,
                              const engine::Object& viewpoint);
  static void SaveTransformTR2(const engine::Object& root, const engine::Object& pivot,
                               const engine::Object& viewpoint);
  static void LoadTransformTR(engine::Object& root, engine::Object& pivot, engine::Object& viewpoint);
  static void LoadTransformTR2(engine::Object& root, engine::Object& pivot, engine::Object& viewpoint);

  void SaveTransformTR(std::string_view name, const engine::Object& transform);
  void LoadTransformTR(std::string_view name, engine::Object& transform) const;  // leaves it where unknown

 private:
  struct Work {
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};
  };
  std::map<std::string, Work, std::less<>> m_WorkDictionary;
};

}  // namespace field
