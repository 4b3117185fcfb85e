#pragma once

#include "server/town/section.h"
#include "server/town/text.h"

namespace town {

// Parks and shops are named after trees, birds and what else people like. What is older than they are, and
// what is official, bears words of which old places are named.
enum class Words { Playful, Old };

// What tells a thing from others of its kind in the streets around. `nth`: of the kind in the section. Around
// each section, the others have other words.
const Text& WordFor(const Section& section, size_t nth, Words words);

// The quarter's plain name and that word. Where its middle is, the first thing of a kind has the name for
// itself.
Text PlaceFor(const Section& section, size_t nth, Words words);

}  // namespace town
