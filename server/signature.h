#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace server {

// Returns the text that represents a JSON body in the signature: object members as name=value joined by "&",
// in dictionary order and without nulls; list elements joined by ","; texts without quotes; numbers as
// written. Throws std::invalid_argument unless the text is one JSON value.
std::string CanonicalText(std::string_view json);

// Returns the text that represents a form in the signature, from each field's name and the hash of its bytes.
std::string CanonicalText(const std::vector<std::pair<std::string, std::string>>& form);

// Returns the expected value of the header x-signature. `address` is host, path and query as sent.
std::string Signature(std::string_view address, std::string_view body, std::string_view secret,
                      std::string_view time);

}  // namespace server
