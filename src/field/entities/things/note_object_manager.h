#pragma once

#include "field/entities/things/thing_manager.h"

namespace field {

// Shows the player's notes, each pinned to its place.
class NoteObjectManager : public ThingManager<> {
 public:
  using ThingManager::ThingManager;

  void Activate(const std::string& uniqId, const std::string& name, const glm::vec3& position,
                bool withEffect);
  void FollowRegistry() override;

  enum class Mode { Normal, Remote };  // Remote: notes are hidden while the player paints from afar
  void SetMode(Mode mode);
  void SetDisplayMode(DisplayMode displayMode) override;

 protected:
  int GetParkedCapacity() const override { return 32; }
  std::string GetName() const override { return "NoteObject"; }

 private:
  Mode mode_ = Mode::Normal;
  DisplayMode realDisplayMode_ = DisplayMode::Off;  // mode for the current zoom, even while notes are hidden
};

}  // namespace field
