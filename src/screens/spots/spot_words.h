#pragma once

#include <string>

#include "field/entities/works/spot_work.h"

// What the page of a spot says about it, in the player's language.
namespace screens {

std::string VisitsText(const field::SpotWork& spot);  // since when and how often the player has come
// Says that a spot is closed. It is light or dark by the device's clock: where that differs from Japan's, the
// words say what time it is there.
std::string ClosedText();
// Whether one can check in now, and if not, what is missing.
std::string StateText(const field::SpotWork& spot, const field::SpotWork::Player& player);

}  // namespace screens
