#pragma once

#include "screens/inbox/letter.h"

namespace screens {

// Shows what the player has received, and what was refused and why. If the item box is full, offers to
// enlarge it, and calls `again` afterwards to take the rest.
void ShowOutcome(const Letters& taken, std::function<void()> again);

}  // namespace screens
