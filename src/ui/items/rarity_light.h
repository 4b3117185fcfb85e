#pragma once

#include <cstdint>

#include "engine/scene/object.h"

namespace ui {

// Adds a light around the picture of a rare thing, which is richer for rarer ones. Common things get none. It
// lies behind everything that is added later.
void AddRarityLight(engine::Object& parent, float size, std::int32_t rarity);

}  // namespace ui
