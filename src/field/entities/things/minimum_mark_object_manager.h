#pragma once

#include <deque>
#include <functional>
#include <optional>

#include "field/entities/things/thing_manager.h"

namespace field {

// Marks the last unpainted blocks of a section.
class MinimumMarkObjectManager : public ThingManager<> {
 public:
  using ThingManager::ThingManager;

  void Activate(const std::string& uniqId, const glm::vec3& position);

  // The way to a mark from the middle of the screen, while none of those looked
  // at can be seen on it. Once a frame: it looks at few marks each time, and
  // stays with one until a nearer one turns up.
  using ToCanvas = std::function<glm::vec2(const glm::vec3& world)>;
  std::optional<glm::vec2> GetGuide(const ToCanvas& toCanvas, const glm::vec2& halfScreen);
  const ThingObjectController* guided() const { return Get(guided_); }  // the mark it leads to

  void OnStart() override;

 protected:
  int GetParkedCapacity() const override { return 32; }
  std::string GetName() const override { return "MinimumMark"; }

 private:
  std::string guided_;  // the mark that the player is led to; empty: none
  std::deque<std::string> unsearched_;
};

}  // namespace field
