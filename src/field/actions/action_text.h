#pragma once

#include "field/actions/action_content.h"

namespace field {

// Parses actions in their text form, with one line per event. assets/ActionData/Players/player.tsv explains
// the columns. Throws masterdata::TableError, which names the faulty line.
ContentEntity ReadActionText(std::string_view text);

}  // namespace field
