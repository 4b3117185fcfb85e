#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "state/game/session/spot_attribute_work.h"

namespace state {

// The attributes of spots that replies have contained.
class SpotAttributes {
 public:
  using Attribute = std::shared_ptr<const SpotAttributeWork>;

  const std::map<std::int32_t, Attribute>& all() const { return attributes_; }
  Attribute Get(std::int32_t id) const {
    const auto found = attributes_.find(id);
    return found == attributes_.end() ? nullptr : found->second;
  }
  Attribute GetEnabled(std::int32_t id) const {  // null if it isn't valid now
    Attribute attribute = Get(id);
    return attribute && attribute->isAvailable() ? attribute : nullptr;
  }
  // Merges an attribute from the server with its known version.
  Attribute Update(const network::records::SpotAttribute& attribute) {
    const Attribute known = Get(attribute.attributeId);
    return attributes_[attribute.attributeId] =
               std::make_shared<const SpotAttributeWork>(attribute, known.get());
  }

 private:
  std::map<std::int32_t, Attribute> attributes_;
};

}  // namespace state
