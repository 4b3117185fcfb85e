#pragma once

#include "engine/scene/object.h"

namespace ui {

// Specks of light that drift out from behind the large picture of an item. They lie behind whatever the
// parent gets later.
engine::Object& AddItemSparkles(engine::Object& parent, float pictureSize);

}  // namespace ui
