#pragma once

#include <boost/describe/class.hpp>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace field {

// One kind of particle in an effect: a row of assets/effects/effects.tsv, where each column is explained.
// Lengths are in units of the world, about a metre, and times in seconds.
struct EffectPart {
  std::string effect;  // the name of the effect, or several names separated by spaces
  std::string shape;   // see FindShape
  bool glow = false;
  std::string colour, endColour;  // #RRGGBB or #RRGGBBAA
  float size = 0, endSize = 0;
  int burst = 0;
  float rate = 0, lifetime = 0, duration = 0;
  bool loop = false;
  float radius = 0, height = 0;
  float up = 0, spread = 0, fall = 0, drag = 0, spin = 0;
  bool lies = false, stays = false, stands = false;
};
BOOST_DESCRIBE_STRUCT(EffectPart, (),
                      (effect, shape, glow, colour, endColour, size, endSize, burst, rate, lifetime, duration,
                       loop, radius, height, up, spread, fall, drag, spin, lies, stays, stands))

using EffectTable = std::map<std::string, std::vector<EffectPart>, std::less<>>;

// Parses the table of effects. Throws masterdata::TableError, which names the faulty line.
EffectTable ReadEffects(std::string_view text);

}  // namespace field
