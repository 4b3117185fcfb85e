#pragma once

#include "field/actions/action_content.h"

namespace field {

// Actions as people write them, a line an event: see assets/ActionData/Players/player.tsv, where each column
// is explained. Throws masterdata::TableError, which names the line.
ContentEntity ReadActionText(std::string_view text);

}  // namespace field
