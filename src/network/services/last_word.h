#pragma once

#include <optional>
#include <string>

#include "framework/records/json.h"
#include "network/request/outbox.h"

namespace network::services {

// Returns the player's latest change of a thing, as long as the server hasn't answered it.
template <class Record>
std::optional<Record> LastWord(const std::string& thing) {
  const Outbox* outbox = Outbox::instance();
  const auto word = outbox != nullptr ? outbox->LastWord(thing) : std::nullopt;
  return word ? framework::Json<Record>::Deserialize(*word) : std::nullopt;
}

}  // namespace network::services
