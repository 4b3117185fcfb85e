#pragma once

#include "field/loading/zoom_level_observer.h"
#include "framework/objects/singleton.h"

namespace App::Field::Maps {

// Puts on the field what the registries announce, and shows it as the zoom asks: models on the street, icons
// on the flat map, nothing beyond. Animals show on the street alone.
class FieldThings : public Fwk::Core::SingletonBehaviour<FieldThings> {
 public:
  void OnStart() override;

 private:
  static void SetVisualLevel(ZoomLevelObserver::VisualLevel visualLevel);
};

}  // namespace App::Field::Maps
