#pragma once

#include <string>
#include <vector>

#include "network/records/blocks.h"
#include "state/game/session/session_context.h"

namespace state {

class AnnounceManager;

// A treasure box that stood on a block which the player has painted. What it held is theirs already.
struct FoundBox {
  std::string blockId;
  network::records::Block::Reward reward;
};

// The boxes that the player hasn't seen opened yet, in the order in which they were found. The device
// keeps them until then: whoever ends the game before the last one sees the others at the next start.
class FoundBoxes {
 public:
  FoundBoxes(SessionContext& session, AnnounceManager& announces)
      : session_(session), announces_(announces) {}

  void Begin();  // with what an earlier run has left
  void Add(const std::vector<FoundBox>& boxes);
  const std::vector<FoundBox>& unseen() const { return unseen_; }
  void SetSeen(std::size_t count);  // the first of them

 private:
  void Save() const;

  SessionContext& session_;
  AnnounceManager& announces_;
  std::vector<FoundBox> unseen_;
};

}  // namespace state
