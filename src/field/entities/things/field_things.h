#pragma once

#include <memory>
#include <vector>

#include "engine/scene/object.h"
#include "field/loading/zoom_level_observer.h"

namespace field {

struct Map;
class IThingManager;

// Leads the managers of all things: they show what their registries announce, as the zoom asks for it (models
// on the street, icons on the flat map, nothing beyond), and hide what stands in the way. Models get the taps
// on them.
class FieldThings : public engine::Component {
 public:
  explicit FieldThings(const Map& map) : map_(map) {}

  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override { cast_.reset(); }

 private:
  void SetVisualLevel(ZoomLevelObserver::VisualLevel visualLevel);

  const Map& map_;
  std::vector<engine::Ref<IThingManager>> managers_;  // all of the scene
  std::shared_ptr<void> cast_;
};

}  // namespace field
