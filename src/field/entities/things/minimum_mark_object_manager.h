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

  // Returns the way from the middle of the screen to a mark, or nullopt when a mark is visible. Called once a
  // frame. Each call checks only a few marks, and keeps to the same one until it finds a nearer one.
  using ToCanvas = std::function<glm::vec2(const glm::vec3& world)>;
  std::optional<glm::vec2> GetGuide(const ToCanvas& toCanvas, const glm::vec2& halfScreen);
  const ThingObjectController* guided() const { return Get(guided_); }  // the mark to which GetGuide leads

  void OnStart() override;

 protected:
  int GetParkedCapacity() const override { return 32; }
  std::string GetName() const override { return "MinimumMark"; }

 private:
  std::string guided_;  // the mark that the player is led to; empty: none
  std::deque<std::string> unsearched_;
};

}  // namespace field
