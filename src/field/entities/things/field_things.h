#pragma once

#include <memory>

#include "field/loading/zoom_level_observer.h"
#include "framework/objects/singleton.h"

namespace field {

// Leads the managers of all things: they show what their registries announce, as the zoom asks for it (models
// on the street, icons on the flat map, nothing beyond), and hide what stands in the way. Models get the taps
// on them.
class FieldThings : public framework::SingletonBehaviour<FieldThings> {
 public:
  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override { m_Cast.reset(); }

 private:
  static void SetVisualLevel(ZoomLevelObserver::VisualLevel visualLevel);

  std::shared_ptr<void> m_Cast;
};

}  // namespace field
