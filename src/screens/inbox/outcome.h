#pragma once

#include "screens/inbox/letter.h"

namespace screens {

// Tells what has come, and what didn't fit and why. Where the item box is full, it can be made larger:
// `again`: then they may fit.
void ShowOutcome(const Letters& taken, std::function<void()> again);

}  // namespace screens
