#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/scene/event.h"
#include "engine/scene/object.h"

namespace field {

// Keeps the things that the loaded tiles list, by their unique ids. Activation means that a thing may be
// shown on the map from now on, deactivation that it must be removed.
template <class Work>
class WorkRegistry : public engine::Component {
 public:
  engine::Event<const std::string&> onDeactivation;  // called with the thing's unique id

 protected:
  Work* Find(std::string_view uniqId) const {
    const auto found = works_.find(uniqId);
    return found == works_.end() ? nullptr : found->second.get();
  }

  std::map<std::string, std::unique_ptr<Work>, std::less<>> works_;
};

}  // namespace field
