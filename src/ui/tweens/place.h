#pragma once

#include "engine/canvas/rect.h"

namespace ui {

// Returns the position of an object: on a canvas relative to its anchors, otherwise relative to its parent.
inline glm::vec3 PlaceOf(const engine::Object& object) {
  const engine::Rect* rect = engine::FindRect(object);
  return rect != nullptr ? rect->anchoredPosition3() : object.localPosition();
}
inline void SetPlace(engine::Object& object, const glm::vec3& place) {
  if (engine::Rect* rect = engine::FindRect(object)) return rect->SetAnchoredPosition(place);
  object.SetLocalPosition(place);
}

}  // namespace ui
