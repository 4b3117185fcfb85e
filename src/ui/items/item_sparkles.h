#pragma once

#include "engine/scene/object.h"

namespace ui {

// Adds specks of light that drift away from the large picture of an item. They lie behind everything that is
// added later.
engine::Object& AddItemSparkles(engine::Object& parent, float pictureSize);

}  // namespace ui
