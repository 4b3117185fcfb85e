#pragma once

#include <array>

#include "devtools/actors/attributes.h"

namespace devtools {

// The effects of each kind of hit: on an animal, on the player, and on the player after a heavy hit. All of
// them are lines of assets/effects/effects.tsv.
struct HitEffects {
  AttributeType kind;
  const char *onAnimal, *onPlayer, *heavy;
};
inline constexpr std::array<HitEffects, 11> kHitEffects{
    {{AttributeType::Beat, "510400140", "511200110", "511200210"},
     {AttributeType::Slash, "510400141", "511200111", "511200211"},
     {AttributeType::Explosion, "510400103", "511200103", "511200203"},
     {AttributeType::Pierce, "510400104", "511200104", "511200204"},
     {AttributeType::Fire, "510400105", "511200105", "511200205"},
     {AttributeType::Cold, "510400106", "511200106", "511200206"},
     {AttributeType::Thunder, "510400107", "511200107", "511200207"},
     {AttributeType::Dark, "510400108", "511200108", "511200208"},
     {AttributeType::Light, "510400109", "511200109", "511200209"},
     {AttributeType::Soil, "510400101", "511200101", "511200201"},
     {AttributeType::Wind, "510400102", "511200102", "511200202"}}};

}  // namespace devtools
