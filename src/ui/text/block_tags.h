#pragma once

#include <string>

#include "ui/text/label_ruler.h"

namespace ui::TextTagInternal {

// The second pass of the mark-up, for the label that will show the text. Lines between [CN] and [/CN] are
// centred, those between [RT] and [/RT] stand at the right, by spaces; before that lines are wrapped at break
// marks.
std::string ReplaceBlockTags(std::string text, const LabelRuler& label);

}  // namespace ui::TextTagInternal
