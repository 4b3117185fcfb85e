#pragma once

#include <string>
#include <vector>

#include "network/records/blocks.h"
#include "state/game/session/session_context.h"

namespace state {

class AnnounceManager;

// A treasure box from a block that the player has painted. The player already owns its contents.
struct FoundBox {
  std::string blockId;
  network::records::Block::Reward reward;
};

// Treasure boxes that the player hasn't seen opened, in the order in which they were found. They are saved on
// the device, so that a player who leaves the game before the last one sees the rest at the next start.
class FoundBoxes {
 public:
  FoundBoxes(SessionContext& session, AnnounceManager& announces)
      : session_(session), announces_(announces) {}

  void Begin();  // adds the boxes that an earlier run has left
  void Add(const std::vector<FoundBox>& boxes);
  const std::vector<FoundBox>& unseen() const { return unseen_; }
  void SetSeen(std::size_t count);  // removes the first `count` boxes

 private:
  void Save() const;

  SessionContext& session_;
  AnnounceManager& announces_;
  std::vector<FoundBox> unseen_;
};

}  // namespace state
