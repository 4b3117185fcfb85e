#pragma once

#include <string_view>
#include <vector>

#include "engine/text/text_layout.h"

namespace engine {

// Reads the tags <b> <i> <size=N> <color=C> and their ends. Each character gets its style, and the characters
// of tags are marked. A tag without its counterpart, or with an invalid value, remains text. `sizes` holds
// the font size of each character, which <size> changes.
void ReadRichText(std::u32string_view text, std::vector<LaidOutCharacter>& characters,
                  std::vector<float>& sizes);

}  // namespace engine
