#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/services/fixes.h"
#include "engine/services/opened_files.h"

namespace state {
class GameWork;
}

namespace field {

struct Map;

// Walks that a watch or another phone has recorded: the player opens their files with the game, and they
// count as if it had been open. What is wrong with a file is said in a window. Those that come before the map
// is open wait for it; each stays on the list of opened files until its walk lies on the disk of the game.
class WalkFiles : public engine::Component {
 public:
  WalkFiles(const Map& map, const state::GameWork& game) : map_(map), game_(game) {}

  void OnStart() override;
  void OnUpdate() override;

 private:
  using Files = std::vector<engine::OpenedFile>;

  bool IsMapOpen() const;
  // Null, or the text that says why it can't count.
  static const char* FindFlaw(engine::RecordedWalk& walk);
  void Take(const engine::OpenedFile& file, engine::RecordedWalk walk);
  void Answer(const engine::OpenedFile& file, engine::RecordedWalk walk);
  // Takes a file off the list.
  void Strike(const engine::OpenedFile& file);

  const Map& map_;
  const state::GameWork& game_;
  Files waiting_;        // known before the map is open
  Files begun_, taken_;  // on the map: being read; handed over to be kept
  bool isAnswering_ = false;
};

}  // namespace field
