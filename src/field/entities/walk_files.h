#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/services/opened_files.h"

namespace engine {
struct RecordedWalk;
}

namespace field {

struct Map;

// Walks that a watch or another phone has recorded: the player opens their files with the game, and they
// count as those that it records itself while it is closed. What is wrong with a file is said in a window.
// Those that come before the map is open wait for it.
class WalkFiles : public engine::Component {
 public:
  explicit WalkFiles(const Map& map) : m_Map(map) {}

  void OnStart() override;
  void OnUpdate() override;

 private:
  bool IsMapOpen() const;
  // Null, or the text that says why it can't count.
  const char* FindFlaw(const engine::OpenedFile& file, engine::RecordedWalk& walk) const;
  void Take(const engine::OpenedFile& file, engine::RecordedWalk walk);
  void Answer(const engine::OpenedFile& file, engine::RecordedWalk walk);

  const Map& m_Map;
  std::vector<engine::OpenedFile> m_Waiting;
  bool m_IsAnswering = false;
};

}  // namespace field
