#pragma once

#include <filesystem>
#include <string>

#include "server/town/text.h"

namespace server {

// Returns a page of the help desk, or an empty text. `path` is relative to its address: "/ja",
// "/ja/articles/terms". The folder has one text file for each page and language, beginning with the title,
// and the list of all pages. The page "terms" consists of a title and `terms`, a text that the game shows,
// too.
std::string HelpPage(const std::filesystem::path& folder, const std::string& path, const town::Text& terms);

}  // namespace server
