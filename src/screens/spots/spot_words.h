#pragma once

#include <string>

#include "field/entities/works/spot_work.h"

// The texts about a spot on its page.
namespace screens {

std::string VisitsText(const field::SpotWork& spot);  // date of the first check-in, and number of visits
// Returns the text for a closed spot. If the player's clock differs from Japan's, it also says what time it
// is in Japan, because the daylight on the map follows the player's clock.
std::string ClosedText();
// Returns a text that says whether the player can check in now, and if not, what is missing.
std::string StateText(const field::SpotWork& spot, const field::SpotWork::Player& player);

}  // namespace screens
