#pragma once

#include "server/town/section.h"
#include "server/town/text.h"

namespace town {

// Words for names. Parks and shops are named after trees, birds and other popular things; older or official
// places have words that are common in old place names.
enum class Words { Playful, Old };

// Returns the word that distinguishes a thing from others of its kind nearby. `nth`: its number among those
// in the section. Surrounding sections have other words.
const Text& WordFor(const Section& section, size_t nth, Words words);

// Returns the quarter's name without its number, followed by the word. In the middle of the quarter, the
// first thing of a kind is named only after the quarter.
Text PlaceFor(const Section& section, size_t nth, Words words);

}  // namespace town
