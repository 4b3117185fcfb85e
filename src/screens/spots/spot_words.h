#pragma once

#include <string>

#include "field/entities/works/spot_work.h"

// What the page of a spot says about it, in the player's language.
namespace screens {

std::string VisitsText(const field::SpotWork& spot);  // since when and how often the player has come
// That it is closed, and until when. Where the day outside isn't that of Japan, it says what time it is
// there.
std::string ClosedText(const field::SpotWork& spot);
// Whether one can check in now, and if not, what is missing.
std::string StateText(const field::SpotWork& spot, const field::SpotWork::Player& player);

}  // namespace screens
