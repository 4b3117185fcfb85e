#pragma once

#include <memory>
#include <vector>

#include "engine/scene/object.h"
#include "field/loading/zoom_level_observer.h"

namespace field {

struct Map;
class IThingManager;

// Controls the managers of all things. Sets how things are shown at the current zoom: as models on the
// street, as icons on the flat map, and not at all beyond. Hides things that are in the way of a close-up.
// Also lets models take taps.
class FieldThings : public engine::Component {
 public:
  explicit FieldThings(const Map& map) : map_(map) {}

  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override { cast_.reset(); }

 private:
  void SetVisualLevel(ZoomLevelObserver::VisualLevel visualLevel);

  const Map& map_;
  std::vector<engine::Ref<IThingManager>> managers_;  // all managers in the scene
  std::shared_ptr<void> cast_;
};

}  // namespace field
