#pragma once

#include "server/town/section.h"
#include "server/town/text.h"

namespace town {

// What tells a thing from others of its kind in the streets around: a tree, a bird, or what else people like
// to name things after. `nth`: of the kind in the section. Around each section, the others have other words.
const Text& WordFor(const Section& section, size_t nth);

// The quarter's plain name and that word. Where its middle is, the first thing of a kind has the name for
// itself.
Text PlaceFor(const Section& section, size_t nth);

}  // namespace town
