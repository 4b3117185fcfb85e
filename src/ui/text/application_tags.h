#pragma once

#include <string>

namespace ui::TextTagInternal {

// The first pass of the mark-up: replaces all tags but those for the layout. A replacement may contain tags
// again, up to a depth of ten. Sets `needsRichText` if the result contains a tag that the label itself
// understands.
std::string ReplaceApplicationTags(const std::string& text, bool& needsRichText, int depth = 0);

}  // namespace ui::TextTagInternal
