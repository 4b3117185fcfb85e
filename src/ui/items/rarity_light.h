#pragma once

#include <cstdint>

#include "engine/scene/object.h"

namespace ui {

// The light around the picture of something rare, of this size: the rarer, the richer. Nothing for what is
// found everywhere. It lies behind whatever the parent gets later.
void AddRarityLight(engine::Object& parent, float size, std::int32_t rarity);

}  // namespace ui
