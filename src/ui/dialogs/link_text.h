#pragma once

#include <string>

#include "engine/scene/object.h"
#include "engine/text/text_settings.h"

namespace ui {

// Adds a text of the server to a column, with its pictures and with links that open in the browser.
void AddLinkText(engine::Object& column, const std::string& text,
                 engine::TextAnchor anchor = engine::TextAnchor::MiddleCenter);

}  // namespace ui
