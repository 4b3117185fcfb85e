#pragma once

#include <set>

#include "server/town/town.h"

namespace town {

// Returns blocks around the given one. Each block is next to an earlier one, so that all can be painted
// remotely in this order.
inline std::vector<std::string> Spread(Town& town, const std::string& from, std::size_t count) {
  std::vector<std::string> ids{from};
  std::set known{from};
  for (std::size_t i = 0; i < ids.size() && ids.size() < count; ++i) {
    for (std::string& id : town.BlocksBeside(ids[i]))
      if (known.insert(id).second) ids.push_back(std::move(id));
  }
  return ids;
}

}  // namespace town
