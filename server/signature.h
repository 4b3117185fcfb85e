#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace server {

// The text that stands for a JSON body in the signed text: object members as name=value joined by "&", names
// in dictionary order, nulls left out; list elements joined by ","; texts bare, numbers as written. Throws
// std::invalid_argument for anything that is not one JSON value.
std::string CanonicalText(std::string_view json);

// The same for a form: each field by its name and the hash of its bytes.
std::string CanonicalText(const std::vector<std::pair<std::string, std::string>>& form);

// What the header x-signature of a request must hold. `address` is host, path and query as sent.
std::string Signature(std::string_view address, std::string_view body, std::string_view secret,
                      std::string_view time);

}  // namespace server
