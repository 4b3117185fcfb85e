#pragma once

#include <memory>
#include <string>

#include "field/loading/zoom_level_observer.h"
#include "framework/objects/singleton.h"

namespace field {

// Puts on the field what the registries announce, and shows it as the zoom asks: models on the street, icons
// on the flat map, nothing beyond. Animals show on the street alone. Models get the taps on them.
class FieldThings : public framework::SingletonBehaviour<FieldThings> {
 public:
  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override { m_Cast.reset(); }

 private:
  static void SetVisualLevel(ZoomLevelObserver::VisualLevel visualLevel);
  static void HideAround(const glm::vec3& place, float radius, const std::string& spared);

  std::shared_ptr<void> m_Cast;
};

}  // namespace field
