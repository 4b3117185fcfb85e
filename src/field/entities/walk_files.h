#pragma once

#include "engine/scene/component.h"
#include "engine/services/services.h"

namespace engine {
struct RecordedWalk;
}

namespace field {

struct Map;

// Walks that a watch or another phone has recorded: the player opens their files with the game, and they
// count as those that it records itself while it is closed. What is wrong with a file is said in a window.
class WalkFiles : public engine::Component {
 public:
  explicit WalkFiles(const Map& map) : m_Map(map) {}

  void OnUpdate() override;

 private:
  void Take(const engine::Services::OpenedFile& file, engine::RecordedWalk walk);

  const Map& m_Map;
};

}  // namespace field
