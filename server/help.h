#pragma once

#include <string>

namespace server {

// A page of the help desk; `path` follows its address: "/ja", "/ja/articles/terms". Empty when there is none.
std::string HelpPage(const std::string& path);

}  // namespace server
