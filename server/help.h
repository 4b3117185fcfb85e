#pragma once

#include <filesystem>
#include <string>

namespace server {

// A page of the help desk; `path` follows its address: "/ja", "/ja/articles/terms". Empty when there is none.
// The folder has a text for each page and language, which begins with its title, and the list of them all.
std::string HelpPage(const std::filesystem::path& folder, const std::string& path);

}  // namespace server
