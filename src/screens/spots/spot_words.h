#pragma once

#include <string>

#include "field/entities/works/spot_work.h"

// What the page of a spot says about it, in the player's language.
namespace screens {

std::string VisitsText(const field::SpotWork& spot);  // since when and how often the player has come
// That a spot is closed. The light outside is that of the device: where its clock differs from Japan's, the
// words say what time it is there.
std::string ClosedText();
// Whether one can check in now, and if not, what is missing.
std::string StateText(const field::SpotWork& spot, const field::SpotWork::Player& player);

}  // namespace screens
