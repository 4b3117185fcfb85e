#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/scene/event.h"
#include "engine/scene/object.h"

namespace field {

// The things that the loaded map tiles carry, by their unique ids. An activation says that a thing may be
// shown on the field from now on, a deactivation that it must go.
template <class Work>
class WorkRegistry : public engine::Component {
 public:
  engine::Event<const std::string&> onDeactivation;  // its unique id

 protected:
  Work* Find(std::string_view uniqId) const {
    const auto found = works_.find(uniqId);
    return found == works_.end() ? nullptr : found->second.get();
  }

  std::map<std::string, std::unique_ptr<Work>, std::less<>> works_;
};

}  // namespace field
