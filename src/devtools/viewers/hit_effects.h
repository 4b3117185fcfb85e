#pragma once

#include <array>

namespace devtools {

// What a figure is hit with, and the effects that show it: on an animal, on the player, and on the player
// when the hit is heavy. All of them are lines of assets/effects/effects.tsv.
struct HitEffects {
  const char *kind, *onAnimal, *onPlayer, *heavy;
};
inline constexpr std::array<HitEffects, 11> kHitEffects{{{"Beat", "510400140", "511200110", "511200210"},
                                                         {"Slash", "510400141", "511200111", "511200211"},
                                                         {"Explosion", "510400103", "511200103", "511200203"},
                                                         {"Pierce", "510400104", "511200104", "511200204"},
                                                         {"Fire", "510400105", "511200105", "511200205"},
                                                         {"Cold", "510400106", "511200106", "511200206"},
                                                         {"Thunder", "510400107", "511200107", "511200207"},
                                                         {"Dark", "510400108", "511200108", "511200208"},
                                                         {"Light", "510400109", "511200109", "511200209"},
                                                         {"Soil", "510400101", "511200101", "511200201"},
                                                         {"Wind", "510400102", "511200102", "511200202"}}};

}  // namespace devtools
