#pragma once

#include <string>

#include "ui/text/label_ruler.h"

namespace ui::TextTagInternal {

// The second pass of the mark-up, which needs the label that will show the text. Wraps lines at break marks.
// Then centres the lines between [CN] and [/CN], and aligns those between [RT] and [/RT] to the right, by
// inserting spaces.
std::string ReplaceBlockTags(std::string text, const LabelRuler& label);

}  // namespace ui::TextTagInternal
