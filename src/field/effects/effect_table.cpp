#include "field/effects/effect_table.h"

#include <sstream>

#include "engine/text/colour.h"
#include "field/effects/effect_look.h"
#include "masterdata/forms/text.h"

namespace field {

EffectTable ReadEffects(std::string_view text) {
  EffectTable effects;
  for (EffectPart& part : masterdata::ReadText<EffectPart>(text)) {
    const auto refuse = [&](const std::string& why) {
      throw masterdata::TableError(fmt::format("effect {}: {}", part.effect, why));
    };
    if (!FindShape(part.shape)) refuse("there is no shape \"" + part.shape + "\"");
    if (!engine::ParseColour(part.colour) || !engine::ParseColour(part.endColour))
      refuse("a colour is #RRGGBB or #RRGGBBAA");
    // With other values, an effect would never end or never be visible.
    if (!(part.lifetime > 0) || !(part.duration > 0)) refuse("lifetime and duration must be above 0");
    std::istringstream names(part.effect);
    for (std::string name; names >> name;) effects[name].push_back(part);
  }
  return effects;
}

}  // namespace field
