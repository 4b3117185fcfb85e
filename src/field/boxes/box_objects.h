#pragma once

#include <functional>
#include <glm/vec3.hpp>
#include <string>

namespace field {

// The boxes themselves, each with an id of its own. Whoever shows them fills in all of it.
struct BoxObjects {
  static BoxObjects& Current() {
    static BoxObjects objects;
    return objects;
  }

  std::function<void(const std::string& id, int modelId, const glm::vec3& position, const glm::vec3& lookAt)>
      activate;
  std::function<void(const std::string& id)> release;
};

}  // namespace field
