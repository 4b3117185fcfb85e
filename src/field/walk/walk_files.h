#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/services/fixes.h"
#include "engine/services/opened_files.h"

namespace state {
class Game;
}

namespace field {

struct Map;

// Takes walks that a watch or another phone has recorded. The player opens their files with the game, and
// they count as if the game had been running. A window reports what is wrong with a file. Files that are
// opened before the map wait for it. Each stays on the list of opened files until its walk is on the game's
// disk.
class WalkFiles : public engine::Component {
 public:
  WalkFiles(const Map& map, const state::Game& game) : map_(map), game_(game) {}

  void OnStart() override;
  void OnUpdate() override;

 private:
  using Files = std::vector<engine::OpenedFile>;

  bool IsMapOpen() const;
  // Returns the id of the text that explains why a walk can't count, or null if it can.
  static const char* FindFlaw(engine::RecordedWalk& walk);
  void Take(const engine::OpenedFile& file, engine::RecordedWalk walk);
  void Answer(const engine::OpenedFile& file, engine::RecordedWalk walk);
  // Removes a file from the list of opened files.
  void Strike(const engine::OpenedFile& file);

  const Map& map_;
  const state::Game& game_;
  Files first_;          // files that were passed to the game at its start
  Files waiting_;        // the opened files, as of the last frame
  Files begun_, taken_;  // files being read on the map; files passed to KeptWalk
  bool isAnswering_ = false;
};

}  // namespace field
