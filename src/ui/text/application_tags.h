#pragma once

#include <string>

namespace ui::TextTagInternal {

// The first pass of the mark-up. What a tag is replaced by may hold tags again, up to a depth of ten.
// `needsRichText` is set when a tag of the label's own was made.
std::string ReplaceApplicationTags(const std::string& text, bool& needsRichText, int depth = 0);

}  // namespace ui::TextTagInternal
